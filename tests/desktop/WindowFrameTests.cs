namespace Hollin.Desktop.Tests;

public sealed class WindowFrameTests
{
    [Fact]
    public void AResizedWindowIsDrawnToItsEdges() =>
        WindowTest.Run(
            (engine, window) =>
            {
                new Sceneprop("camera").Add<Camera>(c => c.clearColor = new Color(0, 0, 1));
                var (before, wanted) = (engine.host.place, new int2(700, 500));
                engine.host.place = before with { size = wanted };
                Picture? seen = null;
                // The system takes a few frames to give the window its new size.
                for (int i = 0; i < 50 && (seen?.Size != wanted || seen.Pixels[^2] == 0); i++)
                    window.RunFrame(() => seen = engine.gpu.ReadScreen());
                engine.host.place = before;
                for (int i = 0; i < 50 && engine.gpu.screenSize != before.size; i++)
                    window.RunFrame();

                Assert.Equal(wanted, seen!.Size);
                Assert.Equal([0, 0, 255, 255], seen.Pixels[^4..]);
            }
        );

    [Fact]
    public void AWindowIsNeverLargerThanItsScreen() =>
        WindowTest.Run(
            (engine, window) =>
            {
                var before = engine.host.place;
                var screen = engine.host.resolutions[0];
                engine.host.place = before with { size = new int2(16000, 16000) };
                for (int i = 0; i < 50 && engine.gpu.screenSize == before.size; i++)
                    window.RunFrame();
                var largest = engine.gpu.screenSize;
                engine.host.place = before;
                for (int i = 0; i < 50 && engine.gpu.screenSize != before.size; i++)
                    window.RunFrame();
                Assert.Equal(new int2(screen.width, screen.height), largest);
            }
        );

    [Fact]
    public void TheSceneCanBeDrawnSmallerThanTheWindow() =>
        WindowTest.Run(
            (engine, window) =>
            {
                var camera = new Sceneprop("camera").Add<Camera>(c => c.clearColor = new Color(0, 1, 0));
                var sizes = new List<int2>();
                camera.AfterDrawing += c => sizes.Add(c.pixelSize);
                engine.drawing.renderScale = new float2(0.5f, 0.25f);
                Picture? seen = null;
                window.RunFrame(() => seen = engine.gpu.ReadScreen());
                Assert.Null(engine.drawing.scenePicture);
                engine.drawing.renderScale = new float2(1f, 1f);
                engine.drawing.keepsScene = true;
                window.RunFrame();
                Assert.Equal([0, 255, 0, 255], engine.drawing.scenePicture!.Read()[..4]);
                engine.drawing.keepsScene = false;
                var full = engine.gpu.screenSize;
                Assert.Equal([new int2(full.x / 2, full.y / 4), full], sizes);
                Assert.Equal([0, 255, 0, 255], seen!.Pixels[^4..]);
            }
        );

    [Fact]
    public void ATextIsPaintedAgainOnlyWhenItChanges() =>
        WindowTest.Run(
            (engine, window) =>
            {
                new Sceneprop("camera") { position = new float3(0, 0, -10) }.Add<Camera>(c => c.halfHeight = 2f);
                var text = new Sceneprop("text").Add<TextRenderer>(t => (t.text, t.style) = ("WWW", new TextStyle { Size = 1.5f, Weight = 900 }));
                int Bright()
                {
                    Picture? seen = null;
                    window.RunFrame(() => seen = engine.gpu.ReadScreen());
                    return Enumerable.Range(0, seen!.Pixels.Length / 4).Count(i => seen.Pixels[i * 4] > 128);
                }
                int three = Bright();
                text.text = "W";
                int one = Bright();
                Assert.InRange(three, one * 2.8f, one * 3.2f);
                for (int i = 0; i < 20; i++)
                    window.RunFrame();
                Allocations.AssertNone(() => engine.RunFrame(0.01f));
            }
        );
}
