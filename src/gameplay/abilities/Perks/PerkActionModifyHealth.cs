namespace Orrery.Gameplay;

public struct PerkActionModifyHealth : IStructComponent
{
    /// <summary>Additional share of health.</summary>
    public float rateByHealth;
}

public sealed class PerkModifyHealthSystem : PerkActionPre<PerkActionModifyHealth>
{
    protected override void Apply(in PerkActivateEvent happened, in PerkActionModifyHealth action, in Entity activation)
    {
        float factor = 1f + action.rateByHealth;
        happened.triggerEntity.Get<UnitHealth>().value *= factor;
        happened.triggerEntity.Get<UnitHealthMax>().value *= factor;
        ref float added = ref happened.triggerEntity.Get<UnitAdditionalHealth>().factor;
        added = (added + action.rateByHealth) / factor;
    }
}
