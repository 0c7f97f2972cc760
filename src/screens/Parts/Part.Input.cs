namespace Hollin.Screens;

partial class Part
{
    /// <summary>The part receives mouse and touch input. Otherwise it goes to whatever lies below.</summary>
    public bool TakesPointer { get; set; }

    /// <summary>Enlarges the area that reacts to the pointer, in units.</summary>
    public Edges HitMargin { get; init; }

    /// <summary>Text that appears when the mouse rests on the part, even if it takes no pointer.</summary>
    public Caption Tip { get; set; }

    /// <summary>Converts from the part's units to those of the window.</summary>
    public float2 ToScreen(float2 point)
    {
        for (var part = this; part != null; part = part.Parent)
            point = Transform2.Of(part).Apply(point);
        return point;
    }

    /// <summary>Converts from the window's units to those of the part.</summary>
    public float2 FromScreen(float2 point)
    {
        if (Parent != null)
            point = Parent.FromScreen(point);
        return Transform2.Of(this).Undo(point);
    }

    /// <summary>The part's rectangle in the window, in units.</summary>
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

    /// <summary>A press started on the part, or on a child that didn't use it.</summary>
    /// <returns>True to receive the pointer's movement and release.</returns>
    protected internal virtual bool OnPointerDown(Pointer pointer) => false;

    protected internal virtual void OnPointerMove(Pointer pointer) { }

    /// <param name="isInside">False if the pointer was released outside of the part.</param>
    protected internal virtual void OnPointerUp(Pointer pointer, bool isInside) { }

    /// <summary>Another part has taken the pointer, such as a list that is being scrolled.</summary>
    protected internal virtual void OnPointerLost(Pointer pointer) { }

    /// <summary>Called when a pressed pointer starts to move. The innermost part that returns true is dragged.</summary>
    protected internal virtual bool CanDrag(Pointer pointer, float2 direction) => false;

    protected internal virtual void OnDrag(Pointer pointer) { }

    protected internal virtual void OnDragEnd(Pointer pointer) { }

    /// <returns>True if the part has used it.</returns>
    protected internal virtual bool OnWheel(float2 steps) => false;

    /// <summary>The mouse has entered or left the part. Only for parts that take the pointer.</summary>
    protected internal virtual void OnHover(bool isOver) { }

    /// <summary>The topmost part at this point that takes the pointer or has a tip.</summary>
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
