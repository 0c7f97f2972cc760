using Hollin;
using Hollin.Screens;

namespace Orrery.UI;

/// <summary>Darkness over the whole window, with a hole over one part that follows it.</summary>
public sealed class TutorialHighlightScreen : Screen, IEachFrameLate
{
    readonly HighlightZoneComponent highlightZoneComponent = new();
    Part? component;
    float2 sizeOffset;

    public TutorialHighlightScreen()
    {
        (Level, TakesFocus, AllowsSeveral, LetsPointerThrough) = (ScreenLevel.Highlight, false, true, true);
        Add(highlightZoneComponent);
    }

    /// <param name="target">What stays uncovered.</param>
    /// <param name="offset">Added to its size.</param>
    public void OnParametersPass(Part target, float2 offset) => (component, sizeOffset) = (target, offset);

    protected override void OnShowBegin() => Follow();

    public void OnLateFrame(float seconds) => Follow();

    void Follow()
    {
        if (component is { IsOnScreen: true })
            highlightZoneComponent.Set(component, sizeOffset);
        else if (component is { State: > PartState.Hiding })
            Hide();
    }
}

/// <summary>The darkness itself: four sides and a soft rim around the hole. Moving it costs no painting.</summary>
public sealed class HighlightZoneComponent : DrawnPart
{
    static readonly Color darkness = Color.Hex("04101A").WithAlpha(0.72f);

    public HighlightZoneComponent() => (Width, Height) = (Length.Fill, Length.Fill);

    /// <summary>The hole, in units of the window.</summary>
    public Rect Hole { get; private set; }

    public void Set(Part part, float2 sizeOffset)
    {
        var bounds = part.ScreenBounds;
        Hole = new Rect(bounds.x - sizeOffset.x / 2, bounds.y - sizeOffset.y / 2, bounds.width + sizeOffset.x, bounds.height + sizeOffset.y);
    }

    protected override void Draw(QuadBatch quads, Rect area, float pixelsPerUnit, float opacity, Rect clip)
    {
        var color = darkness.WithAlpha(darkness.a * opacity);
        var hole = new Rect(area.x + Hole.x * pixelsPerUnit, area.y + Hole.y * pixelsPerUnit, Hole.width * pixelsPerUnit, Hole.height * pixelsPerUnit).Intersect(area);
        Fill(quads, Rect.FromEdges(area.x, area.y, area.xMax, hole.y), color, clip);
        Fill(quads, Rect.FromEdges(area.x, hole.yMax, area.xMax, area.yMax), color, clip);
        Fill(quads, Rect.FromEdges(area.x, hole.y, hole.x, hole.yMax), color, clip);
        Fill(quads, Rect.FromEdges(hole.xMax, hole.y, area.xMax, hole.yMax), color, clip);
        DrawRim(quads, hole, MathF.Max(2, 4 * pixelsPerUnit), Theme.Amber.WithAlpha(opacity), clip);
    }

    static void DrawRim(QuadBatch quads, Rect hole, float width, Color color, Rect clip)
    {
        Fill(quads, new Rect(hole.x - width, hole.y - width, hole.width + 2 * width, width), color, clip);
        Fill(quads, new Rect(hole.x - width, hole.yMax, hole.width + 2 * width, width), color, clip);
        Fill(quads, new Rect(hole.x - width, hole.y, width, hole.height), color, clip);
        Fill(quads, new Rect(hole.xMax, hole.y, width, hole.height), color, clip);
    }

    static void Fill(QuadBatch quads, Rect place, Color color, Rect clip) => AddClipped(quads, null, place, new Rect(0, 0, 1, 1), color, clip);
}
