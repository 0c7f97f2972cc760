using Hollin.Look;
using Orrery.Console;

namespace Hollin.Desktop.Tests;

public sealed class KeptPictureTests
{
    [Theory]
    [InlineData(Hour.Day)]
    [InlineData(Hour.Night)]
    public void DrawingOnlyChangesGivesTheSamePicture(Hour hour) =>
        WindowTest.Run(engine =>
        {
            LookFiles.Register(engine.assets);
            ShoreScene.At(hour)(engine.scenes.activeScene);
            int pictures = 0;
            void DrawOverlay(QuadBatch over) => AddQuads(over, pictures);
            engine.drawing.Overlay += DrawOverlay;
            int kept = 0;
            for (int i = 0; i < 120; i++)
            {
                pictures = i;
                Draw(engine, i < 30 ? 0.1f : 0.03f);
                kept += engine.drawing.mainCamera!.drawsOnKept ? 1 : 0;
                if (i % 20 != 19)
                    continue;
                var changed = Draw(engine, 0f);
                // Readers of the scene's picture need a new one in each frame.
                engine.drawing.keepsScene = true;
                AssertAlike(Draw(engine, 0f), changed);
                engine.drawing.keepsScene = false;
            }
            engine.drawing.Overlay -= DrawOverlay;
            Assert.InRange(kept, 80, 120);
        });

    // A pale veil, a turned sign, and a bar that is cut off.
    static void AddQuads(QuadBatch over, int picture)
    {
        var disc = Engine.current.drawing.softDisc;
        over.Add(null, new Rect(20, 10, 200, 120), default, new Color(0.2f, 0.5f, 0.4f, 0.3f));
        var corners = over.AddQuad(disc);
        for (int i = 0; i < 4; i++)
        {
            var (sin, cos) = MathF.SinCos(0.4f + i * MathF.PI / 2f);
            corners[i] = new QuadVertex(
                new float3(160 + 50 * cos, 90 + 50 * sin, 0),
                new float2(i is 1 or 2 ? 1 : 0, i > 1 ? 1 : 0),
                QuadBatch.Pack(Color.white)
            );
        }
        over.clip = new Rect(30.4f, 30.4f, 90.2f, 60.2f);
        over.Add(disc, new Rect(10 + picture / 4, 20, 100, 100));
        over.clip = null;
    }

    static Picture Draw(Engine engine, float seconds)
    {
        engine.drawing.kept = KeptPicture.Whole;
        engine.RunFrame(seconds);
        return engine.gpu.ReadScreen();
    }

    static void AssertAlike(Picture wanted, Picture seen)
    {
        const int barelySeen = 3;
        for (int i = 0; i < wanted.Pixels.Length; i++)
            if (Math.Abs(wanted.Pixels[i] - seen.Pixels[i]) > barelySeen)
                Assert.Fail($"Pixel ({i / 4 % wanted.Width}, {i / 4 / wanted.Width}) is {seen.Pixels[i]}, not {wanted.Pixels[i]}.");
    }
}
