namespace Hollin.Screens;

/// <summary>How a part's children share its room.</summary>
public abstract class Arrangement
{
    /// <summary>Each in its own place by <see cref="Part.Anchor"/>, one over the other.</summary>
    public static readonly Arrangement Overlay = new OverlayArrangement();

    /// <summary>Side by side. Children with <see cref="Length.Fill"/> as width share what the others leave.</summary>
    public static readonly Arrangement Row = new LineArrangement(isColumn: false);

    /// <summary>One below the other.</summary>
    public static readonly Arrangement Column = new LineArrangement(isColumn: true);

    /// <summary>Side by side, in as many lines as are needed; each line lies as <see cref="Part.Align"/> says.</summary>
    public static readonly Arrangement Flow = new FlowArrangement();

    /// <summary>Cells of equal width, as high as the highest child of their line.</summary>
    public static Arrangement Grid(int columns) => new GridArrangement(columns);

    /// <summary>What the children need, without the part's padding. The room may be endless.</summary>
    public abstract float2 Measure(Part part, float2 room);

    public abstract void Arrange(Part part, Rect room);

    /// <summary>Puts a child into a cell, where its margin, size and anchor say.</summary>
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
            // A child that takes what there is says nothing about what is needed.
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
