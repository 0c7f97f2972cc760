namespace Orrery.Gameplay;

public struct PerkActionAddShield : IStructComponent
{
    /// <summary>Share of full armour that is restored.</summary>
    public float rateByShield;
}

public sealed class PerkRestoreShieldSystem : PerkActionTick<PerkActionAddShield>
{
    protected override void Apply(in PerkActivateEvent happened, in PerkActionAddShield action, in Entity activation)
    {
        var unit = happened.triggerEntity;
        if (!unit.Has<UnitArmorMaxRuntime>() || !unit.Has<UnitArmorRuntime>())
            return;
        float max = unit.Read<UnitArmorMaxRuntime>().value,
            old = unit.Read<UnitArmorRuntime>().value;
        float armor = math.clamp(action.rateByShield * max + old, 0f, max);
        unit.Get<UnitArmorRuntime>().value = armor;
        if (armor > old)
            unit.Set(
                new HealthDeltaItemRaw
                {
                    unit = unit,
                    delta = old - armor,
                    deltaType = DamagePopupItems.HealthDeltaType.Armor,
                }
            );
    }
}
