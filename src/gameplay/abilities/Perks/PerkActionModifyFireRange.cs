namespace Orrery.Gameplay;

public struct PerkActionModifyFireRange : IStructComponent
{
    public float multiplier;
}

public sealed class PerkModifyFireRangeSystem : PerkActionPre<PerkActionModifyFireRange>
{
    protected override void Apply(in PerkActivateEvent happened, in PerkActionModifyFireRange action, in Entity activation) =>
        AttackUnitUtils.MultiplyReach(in happened.triggerEntity, action.multiplier);
}
