using Hollin;
using Hollin.Look;
using Hollin.Screens;

namespace Orrery.UI;

/// <summary>A Lampwright explains a part, where there is room beside it. An arrow points from the text to the part.</summary>
sealed class TutorialSpeechComponent : Part
{
    const string speaker = "fighters/lampwright";

    // Between the text and the part: room for the arrow.
    const float distance = 150f,
        speakerWidth = 300f;

    // The arrow's period and swing.
    const float period = 1.1f,
        swing = 14f;

    readonly Image person = new()
    {
        IsFloating = true,
        Anchor = Place.BottomLeft,
        Offset = new float2(-35, -15),
        Width = speakerWidth,
        Height = speakerWidth * Portraits.tallness,
    };
    readonly Label text = new("", Theme.Body with { Size = 34, LineHeight = 1.25f })
    {
        Width = 700,
        Margin = new Edges(290, 46, 50, 46),
        Anchor = Place.Left,
        IsBalanced = true,
    };
    readonly Part panel;
    readonly Icon arrow = new("", 90, Theme.Amber) { Outline = 8, IsLayer = true };

    public TutorialSpeechComponent()
    {
        (Width, Height, IsHiddenByDefault) = (Length.Fill, Length.Fill, true);
        Children =
        [
            panel = new Part
            {
                MinHeight = 210,
                Background = Theme.Panel,
                IsLayer = true,
                Children = [person, text],
            },
            arrow,
        ];
    }

    /// <param name="words">Null hides the speaker.</param>
    public void Say(TextRef? words)
    {
        IsShown = words != null;
        if (words == null)
            return;
        text.Text = words;
        person.Load(CardPictures.Load(speaker, Theme.Side[1]));
    }

    /// <param name="target">In units of the window; the middle if it's empty.</param>
    public void PlaceBeside(Rect target)
    {
        if (!IsShown)
            return;
        var (icon, way) = target.width > 0f ? FindRoom(target) : ("", float2.zero);
        arrow.Name = icon;
        var canvas = ScreenStack.current.CanvasSize;
        if (icon.Length == 0)
        {
            MoveTo(panel, new float2(canvas.x, canvas.y + panel.Size.y) * 0.5f);
            return;
        }
        var edge = target.center + way * target.size * 0.5f;
        float phase = (float)(Engine.current.time.unscaledNow % period) / period * MathF.Tau;
        MoveTo(arrow, edge + way * (distance * 0.5f + swing * MathF.Sin(phase)));
        var half = panel.Size * 0.5f + new float2(Theme.Margin, Theme.Margin);
        var middle = edge + way * (panel.Size * 0.5f + new float2(distance, distance));
        MoveTo(panel, new float2(math.clamp(middle.x, half.x, canvas.x - half.x), math.clamp(middle.y, half.y, canvas.y - half.y)));
    }

    /// <summary>
    /// Prefers the place above, where the speaker's hat covers nothing. Parts at the right edge have neighbours above, which the
    /// arrow would hide.
    /// </summary>
    (string icon, float2 way) FindRoom(Rect target)
    {
        var canvas = ScreenStack.current.CanvasSize;
        var needed = panel.Size + new float2(distance + Theme.Margin, distance + Theme.Margin);
        if (canvas.x - target.xMax <= Theme.Margin * 1.5f && target.x >= needed.x)
            return ("ArrowRightBold", new float2(-1, 0));
        if (target.y - (person.Height.Value - panel.Size.y) >= needed.y)
            return ("ArrowDownBold", new float2(0, -1));
        if (canvas.x - target.xMax >= needed.x)
            return ("ArrowLeftBold", new float2(1, 0));
        if (target.x >= needed.x)
            return ("ArrowRightBold", new float2(-1, 0));
        return canvas.y - target.yMax >= needed.y ? ("ArrowUpBold", new float2(0, 1)) : ("", float2.zero);
    }

    // Avoids a new layout, which would delay the hole.
    static void MoveTo(Part part, float2 middle) => part.Shift = middle - part.Bounds.center;
}
