namespace Orrery.Gameplay;

public struct PerkActionModifyUnitSpeed : IStructComponent
{
    public float multiplier;
}

public sealed class PerkUnitModifySpeedSystem : PerkActionPre<PerkActionModifyUnitSpeed>
{
    protected override void Apply(in PerkActivateEvent happened, in PerkActionModifyUnitSpeed action, in Entity activation) =>
        happened.triggerEntity.Get<Speed>().value *= action.multiplier;
}
