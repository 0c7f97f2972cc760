namespace Hollin;

/// <summary>
/// Behaviour on a scene object. Order: <see cref="OnCreated"/> once all scripts of the object exist,
/// <see cref="OnEnabled"/>, <see cref="OnStart"/> before its first frame, then <see cref="OnUpdate"/> and
/// <see cref="OnLateUpdate"/> each frame while active and enabled, <see cref="OnDisabled"/>, <see cref="OnDestroyed"/>.
/// Frame methods that are not overridden cost nothing.
/// </summary>
public abstract class Scenescript
{
    static int lastOrder;

    internal readonly int order = ++lastOrder;
    internal bool isRunning,
        isStarted,
        isStepped,
        wasCreated,
        isRemoved;
    internal ScriptKind? kind;
    internal int slot = -1;
    bool isEnabled = true;

    /// <summary>The script's object. Set before any method is called.</summary>
    public Sceneprop prop { get; internal set; } = null!;

    public bool isDestroyed => prop is null || prop.isDestroyed || isRemoved;

    public bool enabled
    {
        get => isEnabled;
        set
        {
            if (isEnabled == value)
                return;
            isEnabled = value;
            prop?.RefreshRunning(this);
        }
    }

    protected internal virtual void OnCreated() { }

    protected internal virtual void OnEnabled() { }

    protected internal virtual void OnStart() { }

    protected internal virtual void OnUpdate(float delta) { }

    protected internal virtual void OnLateUpdate(float delta) { }

    protected internal virtual void OnDisabled() { }

    protected internal virtual void OnDestroyed() { }

    /// <summary>Removes the script from its object immediately.</summary>
    public void Remove() => prop.RemoveScript(this);
}
