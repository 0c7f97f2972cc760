namespace Orrery.Gameplay;

/// <summary>Changes the time until the building produces mana again.</summary>
public struct ElixirActionModifyManaProductionTime : IStructComponent
{
    public float manaProductionTimeMultiplier;
}

public sealed class ElixirModifyManaProductionTimeSystem : ElixirTickSystem<ElixirActionModifyManaProductionTime>
{
    protected override void Apply(in Entity trigger, in ElixirActionModifyManaProductionTime action)
    {
        if (trigger.Has<ManaProductionTimer>())
            trigger.Get<ManaProductionTimer>().value *= action.manaProductionTimeMultiplier;
    }
}
