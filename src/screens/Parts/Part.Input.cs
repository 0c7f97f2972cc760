namespace Hollin.Screens;

partial class Part
{
    /// <summary>Mouse and fingers land on the part; otherwise they fall through to what lies below.</summary>
    public bool TakesPointer { get; set; }

    /// <summary>Makes the part easier to hit: so many units around it count too.</summary>
    public Edges HitMargin { get; init; }

    /// <summary>Text that appears when the mouse rests on the part, also on one that takes no pointer.</summary>
    public Caption Tip { get; set; }

    /// <summary>The part's units to those of the window.</summary>
    public float2 ToScreen(float2 point)
    {
        for (var part = this; part != null; part = part.Parent)
            point = Transform2.Of(part).Apply(point);
        return point;
    }

    /// <summary>The window's units to those of the part.</summary>
    public float2 FromScreen(float2 point)
    {
        if (Parent != null)
            point = Parent.FromScreen(point);
        return Transform2.Of(this).Undo(point);
    }

    /// <summary>Where the part lies in the window, in units.</summary>
    public Rect ScreenBounds
    {
        get
        {
            var area = Area;
            for (var part = this; part != null; part = part.Parent)
                area = Transform2.Of(part).Apply(area);
            return area;
        }
    }

    /// <summary>Something went down on the part, or on a child that had no use for it.</summary>
    /// <returns>True to hear of what follows: its way, and its release.</returns>
    protected internal virtual bool OnPointerDown(Pointer pointer) => false;

    protected internal virtual void OnPointerMove(Pointer pointer) { }

    /// <param name="isInside">False when it was let go elsewhere.</param>
    protected internal virtual void OnPointerUp(Pointer pointer, bool isInside) { }

    /// <summary>The pointer went to somebody else, such as a list that is being scrolled.</summary>
    protected internal virtual void OnPointerLost(Pointer pointer) { }

    /// <summary>A pressed pointer has begun to move. The first part from the inside out that says yes gets it.</summary>
    protected internal virtual bool CanDrag(Pointer pointer, float2 way) => false;

    protected internal virtual void OnDrag(Pointer pointer) { }

    protected internal virtual void OnDragEnd(Pointer pointer) { }

    /// <returns>True when the part has used it.</returns>
    protected internal virtual bool OnWheel(float2 steps) => false;

    /// <summary>The mouse came over the part or left it; for parts that take the pointer.</summary>
    protected internal virtual void OnHover(bool isOver) { }

    /// <summary>The topmost part under the point that takes the pointer or has a tip.</summary>
    internal Part? PartAt(float2 pointInParent)
    {
        if (!IsOnScreen || State == PartState.Hiding || FullOpacity <= 0)
            return null;
        var point = Transform2.Of(this).Undo(pointInParent);
        if (!ClipsChildren || Area.Contains(point))
            for (int i = DrawList.Count - 1; i >= 0; i--)
                if (DrawList[i].PartAt(point) is { } hit)
                    return hit;
        var area = new Rect(-HitMargin.Left, -HitMargin.Top, Size.x + HitMargin.Size.x, Size.y + HitMargin.Size.y);
        return (TakesPointer || !Tip.IsEmpty) && area.Contains(point) ? this : null;
    }
}
