namespace Hollin.Screens;

partial class Theme
{
    /// <summary>Dark glass with a line of light at the top, for independent panels.</summary>
    public static readonly Look Panel = Glass(PanelRadius, 0.92f);

    /// <summary>Like <see cref="Panel"/> with smaller corners, for one of several items.</summary>
    public static readonly Look Tile = Glass(TileRadius, 0.88f);

    /// <summary>With round ends and without shadow, for a value in a bar.</summary>
    public static readonly Look Pill = Glass(float.MaxValue, 0.86f, hasShadow: false);

    /// <summary>A dark recess behind text inputs, lists and bars.</summary>
    public static readonly Look Well = new(
        (p, area) =>
        {
            p.Fill(area, Color.Hex("06121A").WithAlpha(0.72f), ButtonRadius);
            p.Outline(area.Inflate(-1), Light.WithAlpha(0.14f), 2, ButtonRadius - 1);
        }
    );

    /// <summary>Darkens everything below a popup.</summary>
    public static readonly Look Veil = Color.Hex("04101A").WithAlpha(0.62f);

    /// <summary>The background of a whole screen.</summary>
    public static readonly Look Sea = new(
        (p, area) =>
        {
            p.Fill(area, Brush.Down(area, Color.Hex("123A48"), Color.Hex("0A1E2A")));
            p.Fill(area, Brush.Radial(area.center, area.width * 0.6f, Color.Hex("2F6C7840"), Color.Hex("071620A0")));
        }
    );

    public static Look Glass(float radius, float opacity, bool hasShadow = true) =>
        new(
            (p, area) =>
            {
                float r = math.min(radius, area.height / 2);
                if (hasShadow)
                    p.Shadow(area.Offset(new float2(0, Step)), r, Shade.WithAlpha(0.45f), 18);
                p.Fill(area, Brush.Down(area, PanelTop.WithAlpha(opacity), PanelBottom.WithAlpha(opacity)), r);
                p.Outline(area, Color.Hex("06121A").WithAlpha(0.9f), 2.5f, r);
                var inner = area.Inflate(-2.2f);
                var fade = new Rect(inner.x, inner.y, inner.width, math.min(inner.height, 75));
                p.Outline(inner, Brush.Down(fade, Light.WithAlpha(0.55f), Light.WithAlpha(0)), 1.9f, r - 2.2f);
            },
            hasShadow ? 28 : 2
        );

    /// <summary>A soft light behind an icon, clipped at the tile's edge.</summary>
    public static Look Glow(Color color, float2 center, float radius = 70, float corner = TileRadius) =>
        new((p, area) => PaintGlow(p, area, color, area.position + center, radius, corner));

    /// <summary>The same light, horizontally centred.</summary>
    public static Look Glow(Color color, float y, float radius = 70, float corner = TileRadius) =>
        new((p, area) => PaintGlow(p, area, color, new float2(area.center.x, area.y + y), radius, corner));

    static void PaintGlow(IPainter p, Rect area, Color color, float2 center, float radius, float corner)
    {
        p.Save();
        p.Clip(area, corner);
        p.Fill(area, Brush.Radial(center, radius, color.WithAlpha(0.34f), color.WithAlpha(0)));
        p.Restore();
    }

    /// <summary>The ring around the control that was selected with keys.</summary>
    internal static void PaintSelection(IPainter p, Rect area, float radius)
    {
        p.Outline(area.Inflate(5), Ink.WithAlpha(0.8f), 8, radius + 5);
        p.Outline(area.Inflate(5), Amber, 4, radius + 5);
    }

    /// <summary>A glowing bar in a dark tube.</summary>
    internal static void PaintBar(IPainter p, Rect area, float value, Color color)
    {
        float r = area.height / 2;
        p.Fill(area, Color.Hex("06121A").WithAlpha(0.8f), r);
        if (value <= 0)
            return;
        p.Save();
        p.Clip(area, r);
        var filled = new Rect(area.x, area.y, math.max(area.width * math.min(1f, value), area.height), area.height);
        p.Fill(filled, Brush.Down(filled, Lighter(color, 0.4f), color), r);
        p.Restore();
    }
}
