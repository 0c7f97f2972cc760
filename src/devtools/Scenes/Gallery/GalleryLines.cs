using Hollin;

namespace Orrery.Console;

/// <summary>Shows lines with changing width and colour, a trail, a tween and an animator.</summary>
static class GalleryLines
{
    public static void Fill(float z) =>
        GalleryShelf.Fill(
            z,
            ("Line", AddWave),
            ("Closed line", AddRing),
            ("Half-transparent line", AddZigzag),
            ("Dashed line", AddDashes),
            ("Trail", AddTrail),
            ("Tween", AddTween),
            ("Animator", AddAnimator)
        );

    static void AddWave(float3 at)
    {
        var wave = Add(at, Enumerable.Range(0, 41).Select(static i => new float3(i * 0.2f - 4f, 0f, MathF.Sin(i * 0.4f) * 1.5f)));
        wave.widthCurve = new Curve(new CurveKey(0f, 0.2f), new CurveKey(0.5f, 1.2f), new CurveKey(1f, 0f)) { isSmooth = true };
        wave.gradient = new Gradient(Color.Hex("2E8BFF"), Color.Hex("57D6C6"), Color.Hex("FFC25E"));
    }

    static void AddRing(float3 at)
    {
        var ring = Add(at, Enumerable.Range(0, 32).Select(static i => new float3(MathF.Cos(i * MathF.PI / 16f), 0f, MathF.Sin(i * MathF.PI / 16f)) * 2.6f));
        (ring.isClosed, ring.widthMultiplier, ring.color) = (true, 0.5f, Color.Hex("F8EEDC"));
    }

    static void AddZigzag(float3 at)
    {
        var zigzag = Add(at, Enumerable.Range(0, 6).Select(static i => new float3(i * 1.5f - 3.75f, 0f, i % 2 == 0 ? -1.5f : 1.5f)));
        (zigzag.widthMultiplier, zigzag.color) = (0.6f, Color.Hex("FF6B57").WithAlpha(0.6f));
    }

    static void AddDashes(float3 at)
    {
        var dashes = Add(at, [new float3(-4f, 0f, -1.5f), new float3(0f, 0f, 1.5f), new float3(4f, 0f, -1.5f)]);
        (dashes.widthMultiplier, dashes.textureLength) = (0.5f, 1.2f);
        dashes.texture = new Texture(4, 1, [255, 255, 255, 255, 255, 255, 255, 255, 0, 0, 0, 0, 0, 0, 0, 0], options: TextureOptions.Repeat, name: "dash");
    }

    static void AddTrail(float3 at)
    {
        var flyer = new Sceneprop("Flyer");
        flyer.Add<Circling>(c => (c.center, c.radius) = (at + float3.up, 2.6f));
        flyer.Add<TrailRenderer>(static t => (t.widthMultiplier, t.gradient) = (1.2f, new Gradient(Color.Hex("FFE9A8"), Color.Hex("FF6B57").WithAlpha(0f))));
    }

    static void AddTween(float3 at)
    {
        var ball = AddBall(at, "57D6C6");
        Engine.current.tweens.Start(
            new Tween
            {
                from = -3f,
                to = 3f,
                seconds = 1.2f,
                ease = Ease.InOutBack,
                loop = true,
                reflect = true,
                tag = ball,
                update = x => ball.position = at + new float3(x, 1f, 0f),
            }
        );
    }

    static void AddAnimator(float3 at)
    {
        var ball = AddBall(at, "6A38D2");
        var animator = ball.Add<Animator>(static a =>
            a.config = new AnimatorConfig
            {
                states =
                [
                    new AnimatorState
                    {
                        name = "Breathe",
                        seconds = 1.5f,
                        loop = true,
                        curves = new() { ["size"] = new Curve(new CurveKey(0f, 1.5f), new CurveKey(0.5f, 3.5f), new CurveKey(1f, 1.5f)) { isSmooth = true } },
                    },
                ],
            }
        );
        ball.Add<SizeFromAnimator>(s => s.animator = animator);
    }

    static Sceneprop AddBall(float3 at, string color)
    {
        var ball = new Sceneprop("Ball") { position = at + float3.up, localScale = new float3(2f) };
        ball.Add<MeshRenderer>(r => (r.mesh, r.color) = (Engine.current.drawing.meshes.ball, Color.Hex(color)));
        return ball;
    }

    static LineRenderer Add(float3 at, IEnumerable<float3> points)
    {
        var line = new Sceneprop("Line").Add<LineRenderer>(static l => l.normal = float3.up);
        line.SetPositions(points.Select(p => at + p + float3.up * 0.1f).ToArray());
        return line;
    }

    sealed class SizeFromAnimator : Scenescript
    {
        public Animator animator = null!;

        protected override void OnUpdate(float delta) => prop.localScale = new float3(animator.Sample("size", 1f));
    }
}
