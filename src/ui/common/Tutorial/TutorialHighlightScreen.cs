using Hollin;
using Hollin.Screens;

namespace Orrery.UI;

/// <summary>Darkens the whole window except for one part, which the hole follows, and shows an explanation.</summary>
public class TutorialHighlightScreen : Screen, IEachFrameLate
{
    readonly HighlightZoneComponent highlightZoneComponent = new();
    readonly TutorialSpeechComponent speech = new();
    Part? component;
    float2 sizeOffset;

    public TutorialHighlightScreen()
    {
        // Below popups that open in the meantime.
        Level = ScreenLevel.Loader;
        TakesFocus = false;
        AllowsSeveral = true;
        LetsPointerThrough = true;
        Children = [highlightZoneComponent, speech];
    }

    /// <summary>The uncovered area, in units of the window.</summary>
    protected Rect Hole => highlightZoneComponent.Hole;

    /// <param name="target">Stays uncovered. If null, the text is about the whole screen.</param>
    /// <param name="offset">Added to its size.</param>
    /// <param name="words">Text beside it.</param>
    public void OnParametersPass(Part? target, float2 offset, TextRef? words = null)
    {
        (component, sizeOffset) = (target, offset);
        speech.Say(words);
    }

    protected override void OnShowBegin() => Follow();

    public void OnLateFrame(float seconds) => Follow();

    void Follow()
    {
        if (component is { IsOnScreen: true })
            highlightZoneComponent.Set(component, sizeOffset);
        else if (component is { State: > PartState.Hiding })
            Hide();
        speech.PlaceBeside(highlightZoneComponent.Hole);
    }
}

/// <summary>The darkness, with a bright rim around the hole. Moving it needs no painting.</summary>
public sealed class HighlightZoneComponent : DrawnPart
{
    // In units; the rim surrounds the hole, whose corners fit the roundest buttons.
    const float rim = 5,
        corner = 27 + rim;

    static readonly Color darkness = Color.Hex("04101A").WithAlpha(0.72f);

    static readonly Stamp[] corners = [Corner(1, 1), Corner(-1, 1), Corner(1, -1), Corner(-1, -1)];

    public HighlightZoneComponent() => (Width, Height) = (Length.Fill, Length.Fill);

    /// <summary>The hole, in units of the window; empty if there is none.</summary>
    public Rect Hole { get; private set; }

    public void Set(Part part, float2 sizeOffset)
    {
        var bounds = part.ScreenBounds;
        // Includes a badge on the corner.
        for (int i = 0; i < part.Children.Count; i++)
            if (part.Children[i] is Badge { IsShown: true } badge)
                bounds = bounds.Union(badge.ScreenBounds);
        Hole = new Rect(bounds.x - sizeOffset.x / 2, bounds.y - sizeOffset.y / 2, bounds.width + sizeOffset.x, bounds.height + sizeOffset.y);
    }

    protected override void Draw(QuadBatch quads, Rect area, float pixelsPerUnit, float opacity, Rect clip)
    {
        if (Hole.width <= 0f)
        {
            Fill(quads, area.x, area.y, area.xMax, area.yMax, darkness.WithAlpha(darkness.a * opacity), clip);
            return;
        }
        // Whole pixels, or the pieces would show their seams.
        var hole = Hole.Inflate(rim);
        float left = Pixel(area.x + hole.x * pixelsPerUnit),
            top = Pixel(area.y + hole.y * pixelsPerUnit);
        float right = Pixel(area.x + hole.xMax * pixelsPerUnit),
            bottom = Pixel(area.y + hole.yMax * pixelsPerUnit);
        var dark = darkness.WithAlpha(darkness.a * opacity);
        Fill(quads, area.x, area.y, area.xMax, top, dark, clip);
        Fill(quads, area.x, bottom, area.xMax, area.yMax, dark, clip);
        Fill(quads, area.x, top, left, bottom, dark, clip);
        Fill(quads, right, top, area.xMax, bottom, dark, clip);

        float size = Pixel(math.min(corner * pixelsPerUnit, math.min(right - left, bottom - top) / 2)),
            width = math.max(1, Pixel(rim * pixelsPerUnit));
        var bright = Theme.Amber.WithAlpha(opacity);
        Fill(quads, left + size, top, right - size, top + width, bright, clip);
        Fill(quads, left + size, bottom - width, right - size, bottom, bright, clip);
        Fill(quads, left, top + size, left + width, bottom - size, bright, clip);
        Fill(quads, right - width, top + size, right, bottom - size, bright, clip);
        for (int i = 0; i < corners.Length; i++)
            AddStamp(
                quads,
                corners[i],
                new Rect(i % 2 == 0 ? left : right - size, i < 2 ? top : bottom - size, size, size),
                Color.white.WithAlpha(opacity),
                clip
            );
    }

    // The upper left corner, or a mirrored one.
    static Stamp Corner(float x, float y) =>
        new(
            new float2(corner, corner),
            painter =>
            {
                var circle = new Rect(0, 0, corner * 2, corner * 2);
                painter.Transform(new float2(x, y), 0, new float2(corner / 2, corner / 2));
                painter.Fill(new VectorPath().MoveTo(0, 0).LineTo(corner, 0).ArcTo(circle, 270, -90).Close(), darkness);
                // A little wider than the sides, which are rounded to whole pixels, or gaps would show.
                const float width = rim + 1;
                painter.Outline(circle.Inflate(-width / 2), Theme.Amber, width, corner - width / 2);
            }
        );

    static float Pixel(float place) => MathF.Round(place);

    static void Fill(QuadBatch quads, float left, float top, float right, float bottom, Color color, Rect clip)
    {
        if (right > left && bottom > top)
            AddFill(quads, Rect.FromEdges(left, top, right, bottom), color, clip);
    }
}
