namespace Loam.ECS;

/// <summary>A filter system in the list of main steps, together with its filter.</summary>
sealed class FilterStep(ISystemFilter system, Filter filter) : IAdvanceTickBase, IAdvanceTickStep
{
    readonly Tick every = (system as IAdvanceTickStep)?.step ?? Tick.One;

    public Tick step => every;

    /// <summary>Of the system, for messages.</summary>
    public string name => system.GetType().Name;

    public void Run(in float deltaTime)
    {
        foreach (var entity in filter)
            system.AdvanceTick(entity, deltaTime);
    }
}
