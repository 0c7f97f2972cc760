namespace Orrery.Gameplay;

public struct PerkActionModifySightRange : IStructComponent
{
    public float multiplier;
}

public sealed class PerkModifySightRangeSystem : PerkActionPre<PerkActionModifySightRange>
{
    protected override void Apply(in PerkActivateEvent happened, in PerkActionModifySightRange action, in Entity activation) =>
        happened.triggerEntity.Get<FogOfWarRange>().value *= action.multiplier;
}
