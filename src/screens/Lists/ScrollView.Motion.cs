namespace Hollin.Screens;

partial class ScrollView : IEachFrame
{
    const float friction = 4.5f,
        minSpeed = 12,
        glide = 14;

    float2? goal;

    /// <summary>Units per notch of the mouse wheel.</summary>
    public float WheelStep { get; set; } = 140;

    public void OnFrame(float seconds)
    {
        if (goal is { } to)
        {
            var offset = to - Position;
            bool isNear = offset.lengthSquared < 1;
            if (isNear)
                goal = null;
            ApplyPosition(isNear ? to : Position + offset * (1 - MathF.Exp(-glide * seconds)));
            return;
        }
        if (Velocity == float2.zero || IsDragged)
            return;
        var before = Position;
        ApplyPosition(Position + Velocity * seconds);
        Velocity *= MathF.Exp(-friction * seconds);
        if (Velocity.lengthSquared < minSpeed * minSpeed || Position == before)
            Velocity = float2.zero;
    }

    protected internal override bool OnPointerDown(Pointer pointer)
    {
        Stop();
        return false;
    }

    protected internal override bool CanDrag(Pointer pointer, float2 direction)
    {
        bool isAcross = MathF.Abs(direction.x) > MathF.Abs(direction.y);
        return pointer.Button == 0 && (isAcross ? axes.HasFlag(ScrollAxes.Horizontal) && Range.x > 0 : axes.HasFlag(ScrollAxes.Vertical) && Range.y > 0);
    }

    protected internal override void OnDrag(Pointer pointer)
    {
        IsDragged = true;
        goal = null;
        ApplyPosition(Position - pointer.Delta);
    }

    protected internal override void OnDragEnd(Pointer pointer)
    {
        IsDragged = false;
        var velocity = new float2(axes.HasFlag(ScrollAxes.Horizontal) ? -pointer.Velocity.x : 0, axes.HasFlag(ScrollAxes.Vertical) ? -pointer.Velocity.y : 0);
        var rest = GetRestPosition(Position, velocity);
        if (rest != Position)
            MoveTo(rest, smoothly: true);
        else
            Velocity = velocity;
    }

    protected internal override bool OnWheel(float2 steps)
    {
        // The wheel also scrolls a view that only moves sideways.
        var direction =
            axes == ScrollAxes.Horizontal ? new float2(steps.x + steps.y, 0)
            : axes == ScrollAxes.Vertical ? new float2(0, steps.y)
            : steps;
        var to = Within((goal ?? Position) - direction * WheelStep);
        if (to == (goal ?? Position))
            return false;
        MoveTo(GetRestPosition(to, direction * -WheelStep * 10), smoothly: true);
        return true;
    }
}
