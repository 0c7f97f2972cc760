namespace Orrery.Gameplay;

public struct PerkActionCreateShield : IStructComponent
{
    /// <summary>Additional armour, as a share of full health.</summary>
    public float rateByHealth;
}

// These systems permanently change the unit that activated the perk. They write to the base values, which are copied to the runtime values in each tick.

public sealed class PerkCreateShieldSystem : PerkActionPre<PerkActionCreateShield>
{
    protected override void Apply(in PerkActivateEvent happened, in PerkActionCreateShield action, in Entity activation)
    {
        float armor = action.rateByHealth * happened.triggerEntity.Read<UnitHealthMax>().value;
        happened.triggerEntity.Get<UnitArmor>().value += armor;
        happened.triggerEntity.Get<UnitArmorMax>().value += armor;
        happened.triggerEntity.Set(new IsCustomArmor());
    }
}
