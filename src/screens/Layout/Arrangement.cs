namespace Hollin.Screens;

/// <summary>Places the children of a part.</summary>
public abstract class Arrangement
{
    /// <summary>Each child has its own position by <see cref="Part.Anchor"/>, and they can overlap.</summary>
    public static readonly Arrangement Overlay = new OverlayArrangement();

    /// <summary>Side by side. Children whose width is <see cref="Length.Fill"/> share the remaining width.</summary>
    public static readonly Arrangement Row = new LineArrangement(isColumn: false);

    /// <summary>One below the other.</summary>
    public static readonly Arrangement Column = new LineArrangement(isColumn: true);

    /// <summary>Side by side, in as many lines as needed. <see cref="Part.Align"/> sets the position of each line.</summary>
    public static readonly Arrangement Flow = new FlowArrangement();

    /// <summary>Cells of equal width, each as high as the highest child in its line.</summary>
    public static Arrangement Grid(int columns) => new GridArrangement(columns);

    /// <summary>The size that the children need, without the part's padding. The available room can be infinite.</summary>
    public abstract float2 Measure(Part part, float2 room);

    public abstract void Arrange(Part part, Rect room);

    /// <summary>Places a child in a cell by its margin, size and anchor.</summary>
    protected internal static void Place(Part child, Rect cell, float2 align)
    {
        var room = new Rect(
            cell.x + child.Margin.Left,
            cell.y + child.Margin.Top,
            math.max(0, cell.width - child.Margin.Size.x),
            math.max(0, cell.height - child.Margin.Size.y)
        );
        var size = child.Measure(room.size);
        var anchor = child.Anchor ?? align;
        var corner = room.position + room.size * anchor - size * (child.Pivot ?? anchor) + child.Offset;
        child.Arrange(new Rect(corner.x, corner.y, size.x, size.y));
    }

    protected static float2 Outer(Part child, float2 room) =>
        child.Measure(new float2(math.max(0, room.x - child.Margin.Size.x), math.max(0, room.y - child.Margin.Size.y))) + child.Margin.Size;
}

sealed class OverlayArrangement : Arrangement
{
    public override float2 Measure(Part part, float2 room)
    {
        var size = float2.zero;
        foreach (var child in part.ChildList)
        {
            if (!child.TakesRoom)
                continue;
            var outer = Outer(child, room);
            // A child that fills the available room has no size of its own to report.
            size = new float2(
                child.Width.Kind == LengthKind.Share && float.IsFinite(room.x) ? size.x : math.max(size.x, outer.x),
                child.Height.Kind == LengthKind.Share && float.IsFinite(room.y) ? size.y : math.max(size.y, outer.y)
            );
        }
        return size;
    }

    public override void Arrange(Part part, Rect room)
    {
        foreach (var child in part.ChildList)
            if (child.TakesRoom)
                Place(child, room, part.Align);
    }
}
