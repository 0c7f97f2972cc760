using Loam.ECS;
using Loam.ECS.Collections.LowLevel;

namespace Orrery.Gameplay;

// Lasting changes of whatever has activated the perk. They go to the values that the tick's own are copied from.

public sealed class PerkCreateShieldSystem : PerkActionPre<PerkActionCreateShield>
{
    protected override void Apply(in PerkActivateEvent happened, in PerkActionCreateShield action, in Entity activation)
    {
        float armor = action.rateByHealth * happened.triggerEntity.Read<UnitHealthMax>().value;
        happened.triggerEntity.Set(new UnitArmor { value = armor });
        happened.triggerEntity.Set(new UnitArmorMax { value = armor });
        happened.triggerEntity.Set(new IsCustomArmor());
    }
}

public sealed class PerkRestoreShieldSystem : PerkActionTick<PerkActionAddShield>
{
    protected override void Apply(in PerkActivateEvent happened, in PerkActionAddShield action, in Entity activation)
    {
        var unit = happened.triggerEntity;
        if (!unit.Has<UnitArmorMaxRuntime>() || !unit.Has<UnitArmorRuntime>())
            return;
        float most = unit.Read<UnitArmorMaxRuntime>().value,
            old = unit.Read<UnitArmorRuntime>().value;
        float armor = math.clamp(action.rateByShield * most + old, 0f, most);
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

public sealed class PerkModifyHealthSystem : PerkActionPre<PerkActionModifyHealth>
{
    protected override void Apply(in PerkActivateEvent happened, in PerkActionModifyHealth action, in Entity activation)
    {
        float factor = 1f + action.rateByHealth;
        happened.triggerEntity.Get<UnitHealth>().value *= factor;
        happened.triggerEntity.Get<UnitHealthMax>().value *= factor;
        happened.triggerEntity.Set(new UnitAdditionalHealth { factor = action.rateByHealth / factor });
    }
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

public sealed class PerkModifyFireRangeSystem : PerkActionPre<PerkActionModifyFireRange>
{
    protected override void Apply(in PerkActivateEvent happened, in PerkActionModifyFireRange action, in Entity activation)
    {
        if (happened.triggerEntity.Has<UnitFireRange>())
            happened.triggerEntity.Get<UnitFireRange>().value *= action.multiplier;
    }
}

public sealed class PerkUnitModifySpeedSystem : PerkActionPre<PerkActionModifyUnitSpeed>
{
    protected override void Apply(in PerkActivateEvent happened, in PerkActionModifyUnitSpeed action, in Entity activation) =>
        happened.triggerEntity.Get<Speed>().value *= action.multiplier;
}

public sealed class PerkUnitModifyFireCooldownSystem : PerkActionPre<PerkActionModifyUnitFireCooldown>
{
    protected override void Apply(in PerkActivateEvent happened, in PerkActionModifyUnitFireCooldown action, in Entity activation) =>
        happened.triggerEntity.Get<UnitFireCooldown>().value *= action.multiplier;
}

public sealed class PerkBulletModifySpeedSystem : PerkActionTick<PerkActionModifyBulletSpeed>
{
    // Without speed a bullet is a blow, and stays one.
    protected override void Apply(in PerkActivateEvent happened, in PerkActionModifyBulletSpeed action, in Entity activation)
    {
        if (happened.triggerEntity.Has<Speed>())
            happened.triggerEntity.Get<Speed>().value *= action.multiplier;
    }
}

public sealed class PerkBulletModifySplashRangeSystem : PerkActionTick<PerkActionModifyBulletSplashRange>
{
    // One without a splash must not get one.
    protected override void Apply(in PerkActivateEvent happened, in PerkActionModifyBulletSplashRange action, in Entity activation)
    {
        if (happened.triggerEntity.Has<BulletSplashDamage>())
            happened.triggerEntity.Get<BulletSplashDamage>().range *= action.multiplier;
    }
}

public sealed class PerkModifyHealInRangeSystem : PerkActionPost<PerkActionModifyHealInRange>
{
    protected override void Apply(in PerkActivateEvent happened, in PerkActionModifyHealInRange action, in Entity activation)
    {
        if (!happened.triggerEntity.Has<HealInRangeRuntime>())
            return;
        ref var damage = ref happened.triggerEntity.Get<UnitDamageRuntime>();
        (damage.useDamageMultiplier, damage.damageMultiplier) = (true, action.valueMultiplier);
        happened.triggerEntity.Get<HealInRangeRuntime>().self = action.self;
    }
}

public sealed class PerkModifyHealInRangePerAttackSystem : PerkActionPost<PerkActionModifyHealInRange>
{
    protected override void Apply(in PerkActivateEvent happened, in PerkActionModifyHealInRange action, in Entity activation)
    {
        var unit = happened.triggerEntity;
        if (unit.Has<HealInRangePerAttackRuntime>())
        {
            ref var aura = ref unit.Get<HealInRangePerAttackRuntime>();
            (aura.self, aura.healthValue, aura.range) = (action.self, aura.healthValue * action.valueMultiplier, aura.range * action.rangeMultiplier);
            return;
        }
        ref var memory = ref world.currentState!.allocator;
        unit.Set(
            new HealInRangePerAttackRuntime
            {
                healthValue = action.valueMultiplier * GetBurst(in unit),
                range = action.range,
                self = action.self,
                includeGroups = new MemArrayAllocator<UnitGroupType>(ref memory, action.includeGroups ?? []),
                ignoreGroups = new MemArrayAllocator<UnitGroupType>(ref memory, action.ignoreGroups ?? []),
            }
        );
    }

    /// <summary>The most that the unit's death can do to somebody.</summary>
    float GetBurst(in Entity unit)
    {
        float most = 0f;
        foreach (ref readonly var item in unit.Read<HitOnDestroyRuntime>().damage.AsSpan(in world.currentState!.allocator))
            most = math.max(most, item.damageTo);
        return most;
    }
}

public sealed class PerkAddPeriodItemSystem : PerkActionPre<PerkActionAddPeriodItem>
{
    protected override void Apply(in PerkActivateEvent happened, in PerkActionAddPeriodItem action, in Entity activation) =>
        happened.triggerEntity.Set(
            new PerkPeriodItem
            {
                timeLeft = action.initialPeriod,
                period = action.period,
                initialPeriod = action.initialPeriod,
            }
        );
}

public sealed class PerkResetPeriodItemSystem : PerkActionPre<PerkActionResetPeriodItem>
{
    protected override void Apply(in PerkActivateEvent happened, in PerkActionResetPeriodItem action, in Entity activation)
    {
        if (!happened.targetUnit.IsAlive() || !happened.targetUnit.Has<PerkPeriodItem>())
            return;
        ref var clock = ref happened.targetUnit.Get<PerkPeriodItem>();
        clock.timeLeft = clock.initialPeriod;
    }
}
