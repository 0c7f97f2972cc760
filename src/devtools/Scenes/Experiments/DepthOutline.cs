using Hollin;

namespace Orrery.Console;

/// <summary>Draws the camera's picture a second time, with dark lines where the depth jumps.</summary>
public sealed class DepthOutline : Scenescript
{
    Camera camera = null!;
    RenderTarget? picture;
    Shader? shader;

    protected override void OnCreated() => camera = prop.Get<Camera>()!;

    protected override void OnEnabled() => camera.AfterDrawing += DrawLines;

    protected override void OnDisabled()
    {
        camera.AfterDrawing -= DrawLines;
        camera.target = null;
        picture?.Dispose();
        picture = null;
    }

    protected override void OnDestroyed() => shader?.Dispose();

    protected override void OnLateUpdate(float delta)
    {
        var size = Engine.current.drawing.sceneSize;
        if (picture?.size == size)
            return;
        picture?.Dispose();
        camera.target = picture = new RenderTarget(size.x, size.y, name: "before outlines");
    }

    void DrawLines(Camera _)
    {
        if (picture == null)
            return;
        shader ??= new Shader(
            "depth outline",
            Blitter.vertexSource,
            """
            #version 330
            in vec2 uv; out vec4 color;
            uniform sampler2D picture, depth;
            uniform vec2 pixel;
            void main()
            {
                float here = texture(depth, uv).r;
                float there = min(min(texture(depth, uv + vec2(pixel.x, 0.0)).r, texture(depth, uv - vec2(pixel.x, 0.0)).r),
                    min(texture(depth, uv + vec2(0.0, pixel.y)).r, texture(depth, uv - vec2(0.0, pixel.y)).r));
                color = vec4(texture(picture, uv).rgb * (1.0 - smoothstep(0.0008, 0.0016, here - there) * 0.85), 1.0);
            }
            """
        );
        shader.Set("depth", picture.depth!);
        shader.Set("pixel", new float2(1f / picture.width, 1f / picture.height));
        var drawing = Engine.current.drawing;
        drawing.Blit(picture.color, drawing.sceneTarget, shader);
    }
}
