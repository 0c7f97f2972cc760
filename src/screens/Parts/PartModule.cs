namespace Hollin.Screens;

/// <summary>
/// A behaviour that is added to a part without changing its class. Its hooks run after those of the part, in the order
/// in which the modules were given.
/// </summary>
public abstract class PartModule : LifeHooks
{
    Part? part;

    public Part Part => part ?? throw new InvalidOperationException($"{GetType().Name} has not been given to a part.");

    /// <summary>A disabled module hears of nothing but its beginning and its end.</summary>
    public bool IsEnabled { get; set; } = true;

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
}

/// <summary>A module for one kind of part.</summary>
public abstract class PartModule<T> : PartModule
    where T : Part
{
    public new T Part => (T)base.Part;
}
