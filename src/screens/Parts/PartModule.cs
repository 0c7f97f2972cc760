namespace Hollin.Screens;

/// <summary>
/// A behaviour that is added to a part without changing its class. Its hooks run after those of the part, in the order
/// in which the modules were given.
/// </summary>
public abstract class PartModule
{
    Part? part;

    public Part Part => part ?? throw new InvalidOperationException($"{GetType().Name} has not been given to a part.");

    /// <summary>A disabled module hears of nothing but its beginning and its end.</summary>
    public bool IsEnabled { get; set; } = true;

    protected virtual void OnInit() { }

    protected virtual void OnDeInit() { }

    protected virtual void OnShowBegin() { }

    protected virtual void OnShowEnd() { }

    protected virtual void OnHideBegin() { }

    protected virtual void OnHideEnd() { }

    protected virtual void OnLayoutReady() { }

    protected virtual void OnFocusTook() { }

    protected virtual void OnFocusLost() { }

    /// <summary>The part goes back into its list's pool; forget what belongs to the item.</summary>
    protected internal virtual void OnReturnToPool() { }

    internal void Attach(Part to)
    {
        if (part != null)
            throw new InvalidOperationException($"{GetType().Name} belongs to {part} already.");
        part = to;
    }

    internal void Raise(WindowEvent what)
    {
        if (!IsEnabled && what is not (WindowEvent.OnInitialize or WindowEvent.OnDeInitialize))
            return;
        try
        {
            Call(what);
        }
        catch (Exception e)
        {
            Log.Exception(e);
        }
    }

    void Call(WindowEvent what)
    {
        switch (what)
        {
            case WindowEvent.OnInitialize:
                OnInit();
                break;
            case WindowEvent.OnDeInitialize:
                OnDeInit();
                break;
            case WindowEvent.OnShowBegin:
                OnShowBegin();
                break;
            case WindowEvent.OnShowEnd:
                OnShowEnd();
                break;
            case WindowEvent.OnHideBegin:
                OnHideBegin();
                break;
            case WindowEvent.OnHideEnd:
                OnHideEnd();
                break;
            case WindowEvent.OnLayoutReady:
                OnLayoutReady();
                break;
            case WindowEvent.OnFocusTook:
                OnFocusTook();
                break;
            case WindowEvent.OnFocusLost:
                OnFocusLost();
                break;
        }
    }
}

/// <summary>A module for one kind of part.</summary>
public abstract class PartModule<T> : PartModule
    where T : Part
{
    public new T Part => (T)base.Part;
}
