namespace Hollin.Screens;

partial class ScreenStack
{
    Shader? soften;

    /// <summary>Takes a small picture of everything below a screen, which looks blurred when it is enlarged. The caller disposes it.</summary>
    /// <param name="width">In pixels.</param>
    public RenderTarget TakePictureBelow(Screen screen, int width)
    {
        Layout();
        int below = math.max(0, open.IndexOf(screen)),
            height = math.max(1, width * windowSize.y / math.max(1, windowSize.x));
        // Drawn at four times the size and then reduced, so that small bright things don't flicker.
        var picture = new RenderTarget(width * 4, height * 4, name: "below");
        DrawWorld(picture);
        DrawScreens(picture, below);
        for (int factor = 2; factor >= 1; factor /= 2)
        {
            var half = new RenderTarget(width * factor, height * factor, withDepth: false, name: "below");
            engine.drawing.Blit(picture.color, half, factor == 1 ? soften ??= new Shader("soften", Blitter.vertexSource, softening) : null);
            picture.Dispose();
            picture = half;
        }
        return picture;
    }

    // Sixteen samples around each pixel. The middle ones count twice through the texture's own filtering.
    const string softening = """
        #version 330
        in vec2 uv; out vec4 color;
        uniform sampler2D picture;
        void main() {
            vec2 pixel = 1.0 / vec2(textureSize(picture, 0));
            color = vec4(0.0);
            for (int y = 0; y < 4; y++)
                for (int x = 0; x < 4; x++)
                    color += texture(picture, uv + (vec2(x, y) - 1.5) * 2.0 * pixel) / 16.0;
        }
        """;

    void DrawWorld(RenderTarget into)
    {
        engine.gpu.SetTarget(into);
        engine.gpu.Clear(Color.black);
        if (engine.drawing.mainCamera is not { } camera)
            return;
        camera.target = into;
        camera.Draw();
        camera.target = null;
    }

    void DrawScreens(RenderTarget into, int count)
    {
        using var batch = new QuadBatch();
        compositor.Compose(open.GetRange(0, count), PixelsPerUnit, windowSize);
        engine.gpu.SetTarget(into);
        batch.Begin(QuadBatch.Pixels(windowSize), DrawState.overlay);
        compositor.Draw(batch);
        batch.End();
        InvalidatePicture();
    }
}
