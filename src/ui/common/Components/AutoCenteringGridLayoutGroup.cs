using Hollin;
using Hollin.Screens;

namespace Orrery.UI;

/// <summary>Equal cells in lines. <see cref="Part.Align"/> also places an incomplete last line, for example in the middle.</summary>
public sealed class AutoCenteringGridLayoutGroup : Arrangement
{
    public required float2 cellSize { get; init; }

    /// <summary>Cells per line; 0 for as many as fit.</summary>
    public int constraintCount { get; init; }

    public override float2 Measure(Part part, float2 room)
    {
        int count = Count(part),
            columns = Columns(part, room.x);
        int lines = (count + columns - 1) / columns;
        return count == 0 ? float2.zero : Extent(part, Math.Min(count, columns), lines);
    }

    public override void Arrange(Part part, Rect room)
    {
        int count = Count(part),
            columns = Columns(part, room.width),
            lines = (count + columns - 1) / columns,
            i = 0;
        float top = room.y + (room.height - Extent(part, 1, lines).y) * part.Align.y;
        foreach (var child in part.Children)
        {
            if (!IsIn(child))
                continue;
            int line = i / columns,
                inLine = Math.Min(columns, count - line * columns);
            float left = room.x + (room.width - Extent(part, inLine, 1).x) * part.Align.x;
            child.Arrange(new Rect(left + i % columns * (cellSize.x + part.Gap), top + line * (cellSize.y + part.Gap), cellSize.x, cellSize.y));
            i++;
        }
    }

    int Columns(Part part, float width)
    {
        if (constraintCount > 0)
            return constraintCount;
        return float.IsFinite(width) ? Math.Max(1, (int)((width + part.Gap + 0.001f) / (cellSize.x + part.Gap))) : Math.Max(1, Count(part));
    }

    float2 Extent(Part part, int columns, int lines) => new(columns * (cellSize.x + part.Gap) - part.Gap, lines * (cellSize.y + part.Gap) - part.Gap);

    static int Count(Part part) => part.Children.Count(IsIn);

    static bool IsIn(Part child) => child is { IsFloating: false, IsShown: true };
}
