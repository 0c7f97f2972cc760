namespace Orrery.Gameplay;

public struct ElixirActionModifyUnitProductionTime : IStructComponent
{
    public float unitProductionTimeMultiplier;
}

public sealed class ElixirModifyUnitProductionTimeSystem : ElixirTickSystem<ElixirActionModifyUnitProductionTime>
{
    protected override void Apply(in Entity trigger, in ElixirActionModifyUnitProductionTime action)
    {
        if (!trigger.Has<BuildingProductionCooldown>())
            return;
        ref var rest = ref trigger.Get<BuildingProductionCooldown>();
        rest.value *= action.unitProductionTimeMultiplier;
        rest.time *= action.unitProductionTimeMultiplier;
    }
}
