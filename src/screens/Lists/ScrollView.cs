namespace Hollin.Screens;

[Flags]
public enum ScrollAxes
{
    Vertical = 1,
    Horizontal = 2,
    Both = 3,
}

/// <summary>
/// Shows a part of larger content, which is scrolled by dragging, with the wheel, or by code. The padding surrounds the content and scrolls with it.
/// </summary>
public partial class ScrollView : Part
{
    readonly Part holder = new() { IsLayer = true };
    readonly ScrollAxes axes;

    /// <param name="hasBars">Shows thin lines for the scroll position.</param>
    public ScrollView(Part? content = null, ScrollAxes axes = ScrollAxes.Vertical, bool hasBars = true)
    {
        this.axes = axes;
        (Width, Height) = (Length.Fill, Length.Fill);
        (ClipsChildren, TakesPointer) = (true, true);
        Add(holder);
        Add(new ScrollBars(this) { IsHiddenByDefault = !hasBars });
        if (content == null)
            return;
        // The content is as wide as the view, unless it can be scrolled sideways.
        if (axes == ScrollAxes.Vertical && content.Width == Length.Content)
            content.Width = Length.Fill;
        if (axes == ScrollAxes.Horizontal && content.Height == Length.Content)
            content.Height = Length.Fill;
        holder.Add(content);
    }

    public Part? Content => holder.Children.Count > 0 ? holder.Children[0] : null;

    /// <summary>How far the content is scrolled to the right and down, in units.</summary>
    public float2 Position { get; private set; }

    /// <summary>The maximum <see cref="Position"/>.</summary>
    public float2 Range => new(math.max(0, ContentSize.x + Padding.Size.x - Size.x), math.max(0, ContentSize.y + Padding.Size.y - Size.y));

    public float2 ContentSize => holder.Size;

    /// <summary>In units per second. The content moves on after it is released.</summary>
    public float2 Velocity { get; private set; }

    /// <summary>From 0 at the start to 1 at the end; 0 if nothing can be scrolled.</summary>
    public float2 NormalizedPosition
    {
        get => new(Range.x > 0 ? Position.x / Range.x : 0, Range.y > 0 ? Position.y / Range.y : 0);
        set => MoveTo(Range * value);
    }

    public bool IsDragged { get; private set; }

    /// <summary>Raised when the position has changed.</summary>
    public event Action? Scrolled;

    /// <param name="smoothly">Animates the movement.</param>
    public void MoveTo(float2 position, bool smoothly = false)
    {
        Velocity = float2.zero;
        goal = smoothly ? Within(position) : null;
        if (!smoothly)
            ApplyPosition(position);
    }

    /// <summary>Scrolls as little as possible to make the part visible.</summary>
    public void Reveal(Part part, bool smoothly = true)
    {
        var area = part.ScreenBounds;
        var mine = ScreenBounds;
        MoveTo(Position + new float2(GetMissingScroll(area.x, area.xMax, mine.x, mine.xMax), GetMissingScroll(area.y, area.yMax, mine.y, mine.yMax)), smoothly);
    }

    public void Stop()
    {
        Velocity = float2.zero;
        goal = null;
    }

    /// <summary>Where content that is released at this position comes to rest. Override it for views that stop at certain positions.</summary>
    protected virtual float2 GetRestPosition(float2 position, float2 velocity) => position;

    protected override float2 MeasureContent(float2 room) => holder.Measure(Room(room));

    protected override void ArrangeContent(Rect room)
    {
        var wanted = holder.Measure(Room(room.size));
        holder.Arrange(
            new Rect(
                room.x,
                room.y,
                axes.HasFlag(ScrollAxes.Horizontal) ? math.max(wanted.x, room.width) : room.width,
                axes.HasFlag(ScrollAxes.Vertical) ? math.max(wanted.y, room.height) : room.height
            )
        );
        ChildList[1].Arrange(Area);
        ApplyPosition(Position);
    }

    float2 Room(float2 room) =>
        new(axes.HasFlag(ScrollAxes.Horizontal) ? float.PositiveInfinity : room.x, axes.HasFlag(ScrollAxes.Vertical) ? float.PositiveInfinity : room.y);

    static float GetMissingScroll(float from, float to, float left, float right) =>
        from < left ? from - left
        : to > right ? math.min(to - right, from - left)
        : 0;

    float2 Within(float2 position) => new(math.clamp(position.x, 0, Range.x), math.clamp(position.y, 0, Range.y));

    void ApplyPosition(float2 position)
    {
        position = Within(position);
        holder.Shift = -position;
        if (position == Position)
            return;
        Position = position;
        OnScrolled();
        Scrolled?.Invoke();
    }

    private protected virtual void OnScrolled() { }
}
