using Hollin;

namespace Orrery.Console;

/// <summary>Lines with widths and colours along them, a closed one, and a trail behind something that flies.</summary>
static class GalleryLines
{
    public static void Fill()
    {
        var wave = Add("Wave", Enumerable.Range(0, 40).Select(i => new float3(-16f + i * 0.25f, 0.1f, 3f + MathF.Sin(i * 0.4f))));
        wave.widthCurve = new Curve(new CurveKey(0f, 0.1f), new CurveKey(0.5f, 0.7f), new CurveKey(1f, 0f)) { isSmooth = true };
        wave.gradient = new Gradient(Color.Hex("2E8BFF"), Color.Hex("57D6C6"), Color.Hex("FFC25E"));

        var ring = Add("Ring", Enumerable.Range(0, 32).Select(i => new float3(-2f + MathF.Cos(i * MathF.PI / 16f) * 1.6f, 0.1f, 3f + MathF.Sin(i * MathF.PI / 16f) * 1.6f)));
        (ring.isClosed, ring.widthMultiplier, ring.color) = (true, 0.25f, Color.Hex("F8EEDC"));

        var zigzag = Add("Zigzag", Enumerable.Range(0, 6).Select(i => new float3(2f + i, 0.1f, 3f + (i % 2 == 0 ? -1f : 1f))));
        (zigzag.widthMultiplier, zigzag.color) = (0.3f, Color.Hex("FF6B57").WithAlpha(0.7f));

        var flyer = new Sceneprop("Flyer");
        flyer.Add<Circling>(c => (c.center, c.radius) = (new float3(12f, 1f, 3f), 2f));
        flyer.Add<TrailRenderer>(t => (t.widthMultiplier, t.gradient) = (0.8f, new Gradient(Color.Hex("FFE9A8"), Color.Hex("FF6B57").WithAlpha(0f))));
    }

    static LineRenderer Add(string name, IEnumerable<float3> points)
    {
        var line = new Sceneprop(name).Add<LineRenderer>(l => l.normal = float3.up);
        line.SetPositions(points.ToArray());
        return line;
    }
}
