using Hollin;
using Hollin.Look;
using Hollin.Screens;

namespace Orrery.UI;

/// <summary>A large shell: closed, shaking while its content is loading, then wide open.</summary>
public sealed class ChestComponent : Part, IEachFrame
{
    enum Stage
    {
        Closed,
        Shaking,
        Opening,
        Opened,
    }

    const float width = 1620,
        openingSeconds = 0.5f;

    static readonly Rect flashArea = new(0, 0, 200, 200);
    static readonly Stamp flash = new(
        flashArea.size,
        static p =>
            p.Fill(
                flashArea,
                Brush.Radial(flashArea.center, 100, Hollin.Color.white, Hollin.Color.Hex("FFE2A0").WithAlpha(0.8f), Hollin.Color.Hex("FFC36B").WithAlpha(0)),
                100
            )
    );

    readonly TextureView closed,
        open;
    readonly Part rays;
    readonly Flash light = new();
    Stage state;
    float time;

    public ChestComponent()
    {
        (Width, Height) = (width, width * 0.7f);
        Children =
        [
            rays = new Part
            {
                Width = 2000,
                Height = 2000,
                Anchor = Place.Center,
                Offset = new float2(0, -40),
                IsLayer = true,
                IsHiddenByDefault = true,
                Background = new Look(PaintRays),
            },
            closed = MakeView(),
            open = MakeView(),
            light,
        ];
        open.Opacity = 0;
        AddModule(new LoadingIndicatorModule { withoutOpacity = true, positionDelta = new float2(0, 330) });
    }

    public Color color { get; init; } = Theme.Amber;

    public bool IsOpenedState() => state == Stage.Opened;

    public void SetClosed() => Enter(Stage.Closed);

    public void SetShaking() => Enter(Stage.Shaking);

    public void SetOpening() => Enter(Stage.Opening);

    public void ShowLoadingAnimation(bool show) => Module<LoadingIndicatorModule>()?.ShowLoadingAnimation(show, immediately: false);

    /// <summary>Draws both pictures, one per frame.</summary>
    public async Task Load()
    {
        float scale = Engine.current.gpu.screenSize.y / 1350f;
        var size = new int2((int)(width * scale), (int)(width * 0.7f * scale));
        closed.Texture = Own(new GroupPicture([], color, size, "look/groups/chest-closed")).texture;
        await Engine.current.frame.NextFrame();
        open.Texture = Own(new GroupPicture([], color, size, "look/groups/chest")).texture;
    }

    public void OnFrame(float seconds)
    {
        time += seconds;
        if (state == Stage.Shaking)
        {
            // In bursts, as if something was trapped inside.
            float strength = math.max(0f, MathF.Sin(time * 4f));
            closed.Shift = new float2(MathF.Sin(time * 47f) * 9f, -MathF.Abs(MathF.Sin(time * 31f)) * 7f) * strength;
        }
        if (state >= Stage.Opening)
            rays.Rotation += seconds * 5f;
        if (state != Stage.Opening)
            return;
        float way = math.min(1f, time / openingSeconds);
        open.Opacity = math.min(1f, way * 3f);
        closed.Opacity = 1 - open.Opacity;
        open.Scale = 0.9f + 0.1f * Easing.Evaluate(Ease.OutBack, way);
        light.Strength = 1 - way;
        if (way >= 1f)
            Enter(Stage.Opened);
    }

    void Enter(Stage next)
    {
        (state, time, closed.Shift) = (next, 0, float2.zero);
        if (next == Stage.Closed)
            (closed.Opacity, open.Opacity) = (1, 0);
        rays.IsShown = next >= Stage.Opening;
        if (next == Stage.Opening)
            new SoundRef("chest-open").Play();
    }

    static TextureView MakeView() =>
        new()
        {
            Width = Length.Fill,
            Height = Length.Fill,
            IsUpsideDown = true,
        };

    static void PaintRays(IPainter p, Rect area)
    {
        const int count = 15;
        var from = area.center;
        for (int i = 0; i < count; i++)
        {
            float angle = i * MathF.Tau / count,
                half = (i % 3 == 0 ? 3.4f : 1.9f) * math.degToRad,
                reach = area.width / 2;
            var ray = new VectorPath()
                .MoveTo(from.x, from.y)
                .LineTo(from.x + MathF.Cos(angle - half) * reach, from.y + MathF.Sin(angle - half) * reach)
                .LineTo(from.x + MathF.Cos(angle + half) * reach, from.y + MathF.Sin(angle + half) * reach)
                .Close();
            p.Fill(ray, Brush.Radial(from, reach * 0.95f, Hollin.Color.Hex("FFE2A0").WithAlpha(0.5f), Hollin.Color.Hex("FFC36B").WithAlpha(0)));
        }
        p.Fill(area, Brush.Radial(from, 700, Hollin.Color.Hex("FFC36B").WithAlpha(0.45f), Hollin.Color.Hex("FFC36B").WithAlpha(0)));
    }

    sealed class Flash : DrawnPart
    {
        public float Strength;

        public Flash() => (Width, Height) = (Length.Fill, Length.Fill);

        protected override void Draw(QuadBatch quads, Rect area, float pixelsPerUnit, float opacity, Rect clip)
        {
            float size = area.height * (1.6f - 0.8f * Strength);
            if (Strength > 0)
                AddStamp(
                    quads,
                    flash,
                    new Rect(area.center.x - size / 2, area.center.y - size / 2, size, size),
                    Hollin.Color.white.WithAlpha(opacity * Strength),
                    clip
                );
        }
    }
}
