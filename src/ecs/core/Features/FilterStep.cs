namespace Loam.ECS;

/// <summary>The main step of a filter system, together with its filter.</summary>
sealed class FilterStep(ISystemFilter system, Filter filter)
{
    delegate void EntityCall(in Entity entity, in float deltaTime);

    readonly EntityCall advance = system.AdvanceTick;

    public void Run(in float deltaTime)
    {
        foreach (var entity in filter)
            advance(entity, deltaTime);
    }
}
