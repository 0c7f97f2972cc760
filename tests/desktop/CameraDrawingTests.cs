namespace Hollin.Desktop.Tests;

public sealed class CameraDrawingTests
{
    [Fact]
    public void CamerasDrawInDepthOrderAndTheOverlayLiesOnTop() =>
        WindowTest.Run(engine =>
        {
            var late = new Sceneprop("late").Add<Camera>(c => (c.depth, c.clearColor) = (2, null));
            var early = new Sceneprop("early").Add<Camera>(c => (c.depth, c.clearColor) = (1, new Color(0, 0, 1)));
            var order = new List<string>();
            early.AfterDrawing += _ => order.Add("early");
            late.Preparing += _ => order.Add("prepare late");
            late.BeforeDrawing += _ => order.Add("late");
            byte[] screen = [];
            void Compose(QuadBatch quads)
            {
                quads.Add(null, new Rect(10, 20, 5, 5), default, new Color(1, 0, 0, 0.5f));
                quads.clip = new Rect(0, 0, 20, 20);
                quads.Add(null, new Rect(15, 15, 10, 10), default, new Color(0, 1, 0));
            }
            engine.drawing.Overlay += Compose;
            using var hook = engine.frame.On(FramePhase.End, () => screen = engine.gpu.ReadScreen().Pixels);
            engine.RunFrame(0.01f);
            engine.drawing.Overlay -= Compose;

            Assert.Equal(["early", "prepare late", "late"], order);
            int At(int x, int y) =>
                screen[(y * WindowTest.size.x + x) * 4] << 16 | screen[(y * WindowTest.size.x + x) * 4 + 1] << 8 | screen[(y * WindowTest.size.x + x) * 4 + 2];
            Assert.Equal(0x0000FF, At(9, 20));
            Assert.Equal(0x80007F, At(10, 20));
            Assert.Equal(0x00FF00, At(19, 19));
            Assert.Equal(0x0000FF, At(20, 20));
        });
}
