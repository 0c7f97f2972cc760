namespace Orrery.Gameplay;

public struct PerkActionModifyFireRange : IStructComponent
{
    public float multiplier;
}

public sealed class PerkModifyFireRangeSystem : PerkActionPre<PerkActionModifyFireRange>
{
    protected override void Apply(in PerkActivateEvent happened, in PerkActionModifyFireRange action, in Entity activation)
    {
        if (happened.triggerEntity.Has<UnitFireRange>())
            happened.triggerEntity.Get<UnitFireRange>().value *= action.multiplier;
    }
}
