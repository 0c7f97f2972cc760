namespace Hollin.Screens;

/// <summary>Adds behaviour to a part without a new class. Its hooks run after those of the part, in the order in which the modules were added.</summary>
public abstract class PartModule : LifeHooks
{
    Part? part;

    public Part Part => part ?? throw new InvalidOperationException($"{GetType().Name} has not been given to a part.");

    /// <summary>A disabled module only receives its first and last hook.</summary>
    public bool IsEnabled { get; set; } = true;

    /// <summary>The part goes back to its list's pool. Reset everything that belongs to the current item.</summary>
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
}

/// <summary>A module for one type of part.</summary>
public abstract class PartModule<T> : PartModule
    where T : Part
{
    public new T Part => (T)base.Part;
}
