using Hollin;
using Hollin.Screens;

namespace Orrery.UI;

/// <summary>The water has risen as far as the player has come.</summary>
sealed class TideLine : TrackLine
{
    const float thickness = 12,
        crest = 17;

    static readonly Rect gradientArea = new(0, 0, 128, 4);
    static readonly Stamp water = new(
        gradientArea.size,
        static p => p.Fill(gradientArea, Brush.Across(gradientArea, Color.white.WithAlpha(0.15f), Color.white))
    );

    /// <summary>Of the water.</summary>
    public Color Color { get; set; } = Theme.Tide;

    protected override void Draw(QuadBatch quads, Rect area, float pixelsPerUnit, float opacity, Rect clip)
    {
        float edge = area.x + Reached * pixelsPerUnit,
            middle = area.center.y;
        AddFill(quads, area, Color.Hex("06131D").WithAlpha(0.5f * opacity), clip);
        // Three waves, one behind the other, that come and go a little. None before the first score.
        for (int i = 0; i < 3 && Reached > Start; i++)
        {
            float swell = MathF.Sin((float)(Engine.current.time.calmNow % 3600) * 0.9f + i * 1.9f) * 5;
            // PERF: only what lies before the edge moves; drawing all of the water anew takes a fifth of a core.
            var color = Color.WithAlpha(0.2f * opacity);
            AddStamp(quads, water, Rect.FromEdges(area.x, area.y, edge, area.yMax), color, clip);
            AddFill(quads, Rect.FromEdges(edge, area.y, edge + ((2 - i) * crest + swell) * pixelsPerUnit, area.yMax), color, clip);
            if (i == 0)
                AddFill(
                    quads,
                    new Rect(edge + (2 * crest + swell - 4) * pixelsPerUnit, area.y, 5 * pixelsPerUnit, area.height),
                    Color.Hex("ECF9F2").WithAlpha(0.35f * opacity),
                    clip
                );
        }
        float height = thickness * pixelsPerUnit;
        AddFill(quads, new Rect(area.x, middle - height / 2, area.width, height), Color.Hex("24414E").WithAlpha(opacity), clip);
        AddFill(quads, Rect.FromEdges(area.x, middle - height / 2, edge, middle + height / 2), Color.Hex("8FF0E2").WithAlpha(opacity), clip);
    }
}
