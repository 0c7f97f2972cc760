namespace Orrery.Gameplay;

public struct PerkActionCreateShield : IStructComponent
{
    /// <summary>Armour as a share of full health, on top of the unit's own.</summary>
    public float rateByHealth;
}

// Lasting changes of whatever has activated the perk. They go to the values that the tick's own are copied from.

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
