namespace Orrery.Gameplay;

public struct ElixirActionModifyFireRange : IStructComponent
{
    public float fireRangeMultiplier;
}

public sealed class ElixirModifyFireRangeSystem : ElixirTickSystem<ElixirActionModifyFireRange>
{
    protected override void Apply(in Entity trigger, in ElixirActionModifyFireRange action)
    {
        if (trigger.Has<UnitFireRange>())
            trigger.Get<UnitFireRange>().value *= action.fireRangeMultiplier;
    }
}
