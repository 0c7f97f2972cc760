namespace Hollin.Screens;

partial class ScrollView : IEachFrame
{
    const float friction = 4.5f,
        slowest = 12,
        glide = 14;

    float2? goal;

    /// <summary>Units per notch of the mouse wheel.</summary>
    public float WheelStep { get; set; } = 140;

    public void OnFrame(float seconds)
    {
        if (goal is { } to)
        {
            var way = to - Position;
            bool isNear = way.lengthSquared < 1;
            if (isNear)
                goal = null;
            Settle(isNear ? to : Position + way * (1 - MathF.Exp(-glide * seconds)));
            return;
        }
        if (Velocity == float2.zero || IsDragged)
            return;
        var before = Position;
        Settle(Position + Velocity * seconds);
        Velocity *= MathF.Exp(-friction * seconds);
        if (Velocity.lengthSquared < slowest * slowest || Position == before)
            Velocity = float2.zero;
    }

    protected internal override bool OnPointerDown(Pointer pointer)
    {
        Stop();
        return false;
    }

    protected internal override bool CanDrag(Pointer pointer, float2 way)
    {
        bool isAcross = MathF.Abs(way.x) > MathF.Abs(way.y);
        return pointer.Button == 0 && (isAcross ? axes.HasFlag(ScrollAxes.Horizontal) && Range.x > 0 : axes.HasFlag(ScrollAxes.Vertical) && Range.y > 0);
    }

    protected internal override void OnDrag(Pointer pointer)
    {
        if (!IsDragged)
            SetDragged(true);
        goal = null;
        Settle(Position - pointer.Delta);
    }

    protected internal override void OnDragEnd(Pointer pointer)
    {
        SetDragged(false);
        var velocity = new float2(axes.HasFlag(ScrollAxes.Horizontal) ? -pointer.Velocity.x : 0, axes.HasFlag(ScrollAxes.Vertical) ? -pointer.Velocity.y : 0);
        var rest = Rest(Position, velocity);
        if (rest != Position)
            MoveTo(rest, smoothly: true);
        else
            Velocity = velocity;
    }

    protected internal override bool OnWheel(float2 steps)
    {
        // The wheel also scrolls a view that only moves sideways.
        var way =
            axes == ScrollAxes.Horizontal ? new float2(steps.x + steps.y, 0)
            : axes == ScrollAxes.Vertical ? new float2(0, steps.y)
            : steps;
        var to = Within((goal ?? Position) - way * WheelStep);
        if (to == (goal ?? Position))
            return false;
        MoveTo(Rest(to, way * -WheelStep * 10), smoothly: true);
        return true;
    }

    void SetDragged(bool isDragged)
    {
        IsDragged = isDragged;
        DragChanged?.Invoke(isDragged);
    }
}
