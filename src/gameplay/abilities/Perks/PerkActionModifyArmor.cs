namespace Orrery.Gameplay;

public struct PerkActionModifyArmor : IStructComponent
{
    /// <summary>Additional share of armour.</summary>
    public float rateByArmor;
}

public sealed class PerkModifyArmorSystem : PerkActionPre<PerkActionModifyArmor>
{
    protected override void Apply(in PerkActivateEvent happened, in PerkActionModifyArmor action, in Entity activation)
    {
        float factor = 1f + action.rateByArmor;
        happened.triggerEntity.Get<UnitArmor>().value *= factor;
        happened.triggerEntity.Get<UnitArmorMax>().value *= factor;
        happened.triggerEntity.Set(new UnitAdditionalArmor { factor = action.rateByArmor / factor });
        happened.triggerEntity.Set(new IsCustomArmor());
    }
}
