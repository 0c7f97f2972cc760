namespace Hollin.Screens;

/// <summary>
/// One window of the game: a screen, a popup, a hint. Its constructor builds the layout; what it does goes into the
/// hooks of <see cref="Part"/>. Shown by <see cref="ScreenStack.Show"/>, in this order: constructed, parameters
/// set by whoever opens it, <see cref="OnLoad"/> awaited, OnInit, OnShowBegin, OnShowEnd. When it is hidden:
/// OnHideBegin, OnHideEnd, OnDeInit; then it is gone for good.
/// </summary>
public abstract class Screen : Part
{
    ScreenStack? stack;
    Action? shown;

    protected Screen()
    {
        (Width, Height) = (Length.Fill, Length.Fill);
        Transition = Theme.ScreenTransition;
    }

    /// <summary>Higher ones lie over lower ones, whatever was shown last.</summary>
    public ScreenLevel Level { get; protected init; } = ScreenLevel.Screen;

    /// <summary>False for captions, hints and the like, which leave the focus where it is.</summary>
    public bool TakesFocus { get; protected init; } = true;

    /// <summary>Each call of Show opens another one. Otherwise it brings the open one to the front.</summary>
    public bool AllowsSeveral { get; protected init; }

    /// <summary>Hides all that lies below, which is then not drawn.</summary>
    public bool CoversAll { get; set; }

    /// <summary>What does not fall on one of its parts goes to what lies below.</summary>
    public bool LetsPointerThrough { get; protected init; }

    /// <summary>The topmost of the screens that take the focus.</summary>
    public bool HasFocus => stack?.Focused == this;

    /// <summary>Name of the screen's kind, for analytics and for opening it by name.</summary>
    public string Name => GetType().Name;

    /// <summary>Loads what the screen cannot do without. When it fails, the failure is logged and the screen never opens.</summary>
    /// <param name="ended">Cancelled when the screen is hidden before it has opened.</param>
    protected internal virtual Task OnLoad(CancellationToken ended) => Task.CompletedTask;

    /// <summary>The player wants to leave: Escape, or the gamepad's cancel button.</summary>
    /// <returns>False when the screen has no use for it, and the one below is asked.</returns>
    protected internal virtual bool OnBack()
    {
        // What lies on top is left first, unless it is going already.
        if (FindAll<IWayBack>().LastOrDefault(static way => way is Part { State: PartState.Showing or PartState.Shown }) is not { } way)
            return false;
        way.GoBack();
        return true;
    }

    /// <summary>What keys and gamepad begin with when they have opened the screen; otherwise it is the first control.</summary>
    protected internal virtual Control? FirstSelection => null;

    /// <summary>What they had selected when another screen came.</summary>
    internal Control? LastSelection { get; set; }

    internal ScreenStack? Window => stack;

    internal CancellationTokenSource? Loading { get; set; }

    /// <summary>In seconds of the engine's unscaled time.</summary>
    internal double OpenedAt { get; private set; }

    internal void Attach(ScreenStack to)
    {
        stack = to;
        State = PartState.Initializing;
    }

    internal void SetState(PartState state) => State = state;

    /// <summary>Runs it when the screen is fully there, at once when it is already.</summary>
    internal void WhenShown(Action? run)
    {
        if (State >= PartState.Shown)
            run?.Invoke();
        else
            shown += run;
    }

    internal void Open(bool immediately)
    {
        OpenedAt = Engine.current.time.unscaledNow;
        Initialize();
        BeginShow(immediately);
        stack!.UpdateFocus();
        // At once, but not before sizes and places are known.
        if (immediately || Transition == null)
            stack.Layout();
        if (State == PartState.Showing)
            StartMotion(show: true, immediately, TellShown);
    }

    public override void Show(bool immediately = false, Action? completed = null)
    {
        if (stack == null)
            throw new InvalidOperationException($"Open {Name} with ScreenStack.Show.");
        stack.BringToFront(this);
        WhenShown(completed);
    }

    void TellShown()
    {
        var run = shown;
        shown = null;
        Outside.Run(run);
    }

    /// <summary>Closes the screen.</summary>
    public override void Hide(bool immediately = false, Action? completed = null)
    {
        if (State < PartState.Showing)
        {
            stack?.Abandon(this);
            completed?.Invoke();
            return;
        }
        if (State is PartState.Showing or PartState.Shown)
            stack?.NoteClosing(this);
        base.Hide(immediately, completed);
    }

    private protected override void OnGone()
    {
        End();
        stack?.Forget(this);
    }
}
