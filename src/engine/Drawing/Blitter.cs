namespace Hollin;

/// <summary>Draws a texture over a whole render target.</summary>
public sealed class Blitter : IDisposable
{
    /// <summary>For shaders that fill a target. Passes on <c>uv</c> from (0, 0) at the lower left to (1, 1).</summary>
    public const string vertexSource = """
        #version 330
        layout(location = 0) in vec2 corner;
        out vec2 uv;
        void main() { uv = corner * 0.5 + 0.5; gl_Position = vec4(corner, 0.0, 1.0); }
        """;

    readonly Shader copy = new(
        "copy",
        vertexSource,
        """
        #version 330
        in vec2 uv; out vec4 color;
        uniform sampler2D picture;
        void main() { color = texture(picture, uv); }
        """
    );

    // A single triangle that is larger than the target, so that there is no seam along a diagonal.
    readonly Mesh triangle = new Mesh(VertexLayout.From(0, VertexFormat.Float2), "whole target").SetVertices<float2>([new(-1, -1), new(-1, 3), new(3, -1)]);

    /// <param name="columns">The first column and the number of columns that are filled with the whole source; null for all.</param>
    public void Draw(IGpu gpu, Texture source, RenderTarget? into, Shader? shader = null, Rect? clip = null, (int first, int count)? columns = null)
    {
        shader ??= copy;
        shader.Set("picture", source);
        var changedBefore = into?.color.changed ?? default;
        gpu.SetTarget(into);
        if (columns is { } part)
            gpu.SetViewport(part.first, 0, part.count, into!.height);
        if (clip is { } area)
        {
            gpu.SetClip(area);
            if (into is { isUpsideDown: false })
                into.color.changed = changedBefore.Union(new Rect(area.x, into.height - area.yMax, area.width, area.height));
        }
        gpu.Draw(shader, triangle, DrawState.overlay with { blend = BlendMode.Opaque });
    }

    public void Dispose()
    {
        copy.Dispose();
        triangle.Dispose();
    }
}
