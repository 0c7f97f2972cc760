namespace Hollin.Desktop.Tests;

public sealed class GpuTests
{
    const string vertex = """
        #version 330
        layout(location = 0) in vec2 position;
        layout(location = 1) in vec4 place;
        out vec2 uv;
        void main() { uv = position; gl_Position = vec4(position * place.zw + place.xy, 0.0, 1.0); }
        """;

    const string fragment = """
        #version 330
        in vec2 uv; out vec4 result;
        uniform sampler2D picture, mask; uniform vec4 tint[2];
        void main() { result = texture(picture, uv) * tint[1] * texture(mask, uv).r; }
        """;

    static Mesh Quad() =>
        new Mesh(VertexLayout.From(0, VertexFormat.Float2)).SetVertices<float2>([new(0, 0), new(1, 0), new(1, 1), new(0, 1)]).SetIndices([0, 2, 1, 0, 3, 2]);

    [Fact]
    public void DrawsInstancesWithTexturesIntoATarget() =>
        WindowTest.Run(engine =>
        {
            using var shader = new Shader("test", vertex, fragment);
            using var quad = Quad();
            using var picture = new Texture(2, 1, [255, 0, 0, 255, 0, 255, 0, 255], options: TextureOptions.None);
            using var mask = new Texture(1, 2, [0, 0], TextureFormat.R8, TextureOptions.None);
            mask.Write<byte>(0, 1, 1, 1, [255]);
            using var target = new RenderTarget(8, 4);
            using var places = new VertexBuffer(VertexLayout.From(1, VertexFormat.Float4));
            // The first instance would fill the target; the draw starts after it.
            places.Write<float4>([new(-1, -1, 2, 2), new(-1, -1, 1, 2), new(0, -1, 1, 1)]);
            shader.Set("picture", picture);
            shader.Set("mask", mask);
            shader.Set("tint", [float4.zero, new(1, 1, 1, 1)]);

            engine.gpu.SetTarget(target);
            engine.gpu.Clear(new Color(0, 0, 1));
            engine.gpu.DrawInstances(shader, quad, places, DrawState.opaque, first: 1);
            engine.gpu.SetTarget(null);

            // Upper row first. Left instance: upper half by the mask; right one lies in the lower half, black but for its top row.
            var pixels = target.ReadPicture().Pixels;
            string rows = string.Concat(Enumerable.Range(0, 32).Select(i => Letter(pixels.AsSpan(i * 4, 4))));
            Assert.Equal("RRGGBBBB" + "RRGGBBBB" + "....RRGG" + "........", rows);
        });

    [Fact]
    public void DepthClippingAndCullingWork() =>
        WindowTest.Run(engine =>
        {
            using var shader = new Shader("test", vertex, "#version 330\nuniform vec4 tint; out vec4 c; void main() { c = tint; }");
            using var quad = Quad();
            using var whole = new VertexBuffer(VertexLayout.From(1, VertexFormat.Float4));
            whole.Write<float4>([new(-1, -1, 2, 2)]);
            using var target = new RenderTarget(2, 2);
            var gpu = engine.gpu;
            void Draw(Color color, DrawState state)
            {
                shader.Set("tint", color);
                gpu.DrawInstances(shader, quad, whole, state);
            }
            gpu.SetTarget(target);
            gpu.Clear(Color.black);
            Draw(new Color(1, 0, 0), DrawState.opaque with { cull = CullMode.Front });
            gpu.SetClip(new Rect(0, 0, 1, 1));
            Draw(new Color(0, 1, 0), DrawState.opaque);
            gpu.SetClip(null);
            Draw(new Color(0, 0, 0.5f, 0.5f), DrawState.transparent);
            gpu.SetTarget(null);
            var pixels = target.ReadPicture().Pixels;
            Assert.Equal([0, 127, 128], pixels[..3].Select(b => (int)b).ToArray());
            Assert.Equal([0, 0, 128], pixels[4..7].Select(b => (int)b).ToArray());
        });

    [Fact]
    public void AShaderErrorNamesTheShaderAndTheFault() =>
        WindowTest.Run(_ =>
        {
            var error = Assert.Throws<InvalidDataException>(() => new Shader("waves", vertex, "#version 330\nvoid main() { missing = 1; }"));
            Assert.Contains("waves", error.Message);
            Assert.Contains("missing", error.Message);
        });

    static char Letter(ReadOnlySpan<byte> p) =>
        (p[0], p[1], p[2]) switch
        {
            (255, 0, 0) => 'R',
            (0, 255, 0) => 'G',
            (0, 0, 255) => 'B',
            (0, 0, 0) => '.',
            _ => '?',
        };
}
