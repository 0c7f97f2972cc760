namespace Orrery.Gameplay;

public struct PerkActionModifyUnitFireCooldown : IStructComponent
{
    public float multiplier;
}

public sealed class PerkUnitModifyFireCooldownSystem : PerkActionPre<PerkActionModifyUnitFireCooldown>
{
    protected override void Apply(in PerkActivateEvent happened, in PerkActionModifyUnitFireCooldown action, in Entity activation)
    {
        ref var rhythm = ref happened.triggerEntity.Get<UnitFireCooldown>();
        rhythm.value *= action.multiplier;
        rhythm.queueCooldown *= action.multiplier;
    }
}
