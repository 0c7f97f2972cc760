namespace Orrery.Gameplay;

public struct PerkActionAmplifyArmorDamage : IStructComponent
{
    /// <summary>Additional damage to armour, as a share of the damage.</summary>
    public float additionCoefficient;
}

public sealed class PerkAmplifyArmorDamageSystem : PerkActionPre<PerkActionAmplifyArmorDamage>
{
    protected override void Apply(in PerkActivateEvent happened, in PerkActionAmplifyArmorDamage action, in Entity activation)
    {
        if (happened.triggerEntity.Has<DamageHit>())
            happened.triggerEntity.Get<DamageHit>().armorDamageAmplifyAddition += action.additionCoefficient;
    }
}
