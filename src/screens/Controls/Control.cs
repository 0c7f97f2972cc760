namespace Hollin.Screens;

/// <summary>Something that the player uses: with mouse or finger, with keys, or with a gamepad.</summary>
public abstract class Control : Part
{
    Spinner? wheel;
    float warmth,
        depth;
    bool isPosed;

    protected Control() => TakesPointer = true;

    /// <summary>False greys the control out and leaves it without effect.</summary>
    public bool IsInteractable
    {
        get;
        set => SetState(ref field, value);
    } = true;

    /// <summary>Something is under way: the control turns a wheel and waits.</summary>
    public bool IsBusy
    {
        get;
        set => SetState(ref field, value);
    }

    public bool IsHovered
    {
        get;
        private set => SetState(ref field, value);
    }
    public bool IsPressed
    {
        get;
        private protected set => SetState(ref field, value);
    }

    /// <summary>Keys and gamepad act on it, and a ring shows it.</summary>
    public bool IsSelected => isPosed || Host is { ShowsSelection: true } stack && stack.Selected == this;

    /// <summary>False keeps keys and gamepad from selecting it.</summary>
    public bool IsSelectable { get; init; } = true;

    public virtual bool CanBeSelected => IsSelectable && IsInteractable && State is PartState.Showing or PartState.Shown;

    /// <summary>Can be used while a lock holds everything else, also with Escape: nobody may be caught.</summary>
    public bool IsWayOut { get; init; }

    /// <summary>The player may use it now.</summary>
    public bool IsUsable => IsInteractable && !IsBusy;

    /// <summary>Typed letters go here; shortcuts of the game wait.</summary>
    internal virtual bool TakesText => false;

    /// <summary>Holds the control in a look that otherwise needs a mouse or keys, for showing all of them side by side.</summary>
    public void Pose(bool hovered = false, bool pressed = false, bool selected = false)
    {
        isPosed = selected;
        (IsHovered, IsPressed) = (hovered, pressed);
    }

    /// <summary>0 to 1 on the way to a hovered look.</summary>
    protected float Warmth => warmth;

    /// <summary>0 to 1 on the way to a pressed look.</summary>
    protected float Depth => depth;

    /// <summary>Enter, Space or the gamepad's button on the selected control.</summary>
    protected internal abstract void UseByKey();

    /// <summary>Keys of this frame, before they move the selection.</summary>
    /// <returns>True when the control has used them.</returns>
    protected internal virtual bool OnKeys(InputState input) => false;

    /// <summary>The player has used the control: does it, and ends a lock that waited for it.</summary>
    protected void Use(Action what)
    {
        Host?.NoteUsed(this);
        var unlocked = Host?.EndLock(this);
        what();
        unlocked?.Invoke();
    }

    protected virtual void OnSelected(bool isSelected) { }

    protected internal override void OnHover(bool isOver)
    {
        IsHovered = isOver;
        if (isOver && IsUsable)
            Host?.NoteHovered(this);
    }

    protected internal override bool OnPointerDown(Pointer pointer)
    {
        if (pointer.Button != 0 || !IsUsable)
            return false;
        IsPressed = true;
        return true;
    }

    protected internal override void OnPointerUp(Pointer pointer, bool isInside) => IsPressed = false;

    protected internal override void OnPointerLost(Pointer pointer) => IsPressed = false;

    protected override void OnShowBegin() => Host?.NoteLook(this);

    protected override void OnHideBegin() => IsPressed = IsHovered = false;

    // Also in the middle of a screen's end.
    internal void RaiseSelected(bool isSelected)
    {
        try
        {
            OnSelected(isSelected);
        }
        catch (Exception e)
        {
            Log.Exception(e);
        }
    }

    /// <summary>Moves the look towards the state.</summary>
    /// <returns>False when it has arrived.</returns>
    internal bool AdvanceLook(float seconds)
    {
        float before = warmth + depth;
        warmth = Toward(warmth, IsHovered && IsUsable ? 1 : 0, seconds / Theme.HoverTime);
        depth = Toward(depth, IsPressed ? 1 : 0, seconds / Theme.PressTime);
        if (before == warmth + depth)
            return false;
        Repaint();
        OnLook();
        return true;
    }

    /// <summary>The look has moved on; for controls that move their children along.</summary>
    private protected virtual void OnLook() { }

    /// <summary>Turns the wheel while the control is busy.</summary>
    /// <param name="anchor">Where it stands, see <see cref="Place"/>.</param>
    private protected void DressWheel(float size, float2 anchor, float2 offset, Color color)
    {
        if (IsBusy && wheel == null)
            Add(
                wheel = new Spinner(size)
                {
                    Color = color,
                    IsFloating = true,
                    Anchor = anchor,
                    Offset = offset,
                }
            );
        if (wheel != null)
            wheel.IsShown = IsBusy;
    }

    static float Toward(float value, float goal, float step) => value < goal ? math.min(goal, value + step) : math.max(goal, value - step);

    private protected void SetState(ref bool field, bool value)
    {
        if (field == value)
            return;
        field = value;
        Repaint();
        OnStateSet();
        if (Host is { } stack && IsOnScreen)
            stack.NoteLook(this);
    }

    private protected virtual void OnStateSet() { }
}
