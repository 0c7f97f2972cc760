using Loam.ECS;

namespace Orrery.Gameplay;

/// <summary>Waits for something that happens to units, and lets their perks act on themselves.</summary>
public abstract class PerkOwnSystem<TCondition> : SystemBase, IAdvanceTickPre
    where TCondition : struct, IComponentStatic
{
    public abstract void AdvanceTickPre(in float deltaTime);

    protected void Activate(in Entity unit)
    {
        var perks = GetFeature<UnitPerksFeature>().GetPerks(in unit);
        while (perks.MoveNext<TCondition>(out var perk, out _))
            UnitPerksFeature.CreatePerkActivationEvent(in unit, perk, in unit, in unit, in unit);
    }
}

public sealed class PerkActivateOnPeriodTickSystem : PerkOwnSystem<PerkActivateOnPeriod>
{
    Filter clocks;

    public override void OnConstruct() => clocks = Filter.Create("Filter-Perks-PerkActivateOnPeriodTickSystem").With<PerkPeriodItem>().Push();

    public override void AdvanceTickPre(in float deltaTime)
    {
        foreach (var unit in clocks)
        {
            ref var clock = ref unit.Get<PerkPeriodItem>();
            clock.timeLeft -= deltaTime;
            if (clock.timeLeft > 0f)
                continue;
            clock.timeLeft = clock.period;
            Activate(in unit);
        }
    }
}

public sealed class PerkActivateOnUnitSpawnSystem : PerkOwnSystem<PerkActivateOnUnitSpawn>
{
    Filter units;

    public override void OnConstruct() => units = Filter.Create("Filter-Perks-PerkActivateOnUnitSpawnSystem").With<SpawnUnitEvent>().Push();

    public override void AdvanceTickPre(in float deltaTime)
    {
        foreach (var unit in units)
            Activate(in unit);
    }
}

/// <summary>Before hits are turned into wounds, so that perks can still change them.</summary>
public sealed class PerkActivateOnDamageHitSystem : SystemBase, IAdvanceTickPre
{
    Filter hits;

    public override void OnConstruct() => hits = Filter.Create("Filter-Perks-PerkActivateOnDamageHitSystem").With<DamageHit>().Push();

    public void AdvanceTickPre(in float deltaTime)
    {
        foreach (var entity in hits)
        {
            var hit = entity.Read<DamageHit>();
            bool hasSource = hit.unitSource.IsAlive();
            // Who is gone counts as one who shoots.
            var kind = hasSource && hit.unitSource.Has<IsUnitMelee>() ? DamageType.Melee : DamageType.Range;
            if (hasSource)
                Activate(in entity, in hit, in hit.unitSource, DamageTargetType.Enemy, kind);
            else
                ActivateForTheDead(in entity, in hit);
            Activate(in entity, in hit, in hit.unit, DamageTargetType.Self, kind);
        }
    }

    void Activate(in Entity entity, in DamageHit hit, in Entity owner, DamageTargetType side, DamageType kind)
    {
        var perks = GetFeature<UnitPerksFeature>().GetPerks(in owner);
        while (perks.MoveNext(out var perk, out PerkActivateOnDamageHit condition))
            if (
                condition.damageTargetType == side
                && (condition.damageType & kind) != 0
                && UnitPerksFeature.TriggersByDamage(condition.triggerDamageType, condition.triggerDamageValue, hit.value)
            )
                UnitPerksFeature.CreatePerkActivationEvent(in entity, perk, in owner, in hit.unitSource, in hit.unit);
    }

    // How he fought is no longer known.
    void ActivateForTheDead(in Entity entity, in DamageHit hit)
    {
        var perks = GetFeature<UnitPerksFeature>().GetPerks(in entity);
        while (perks.MoveNext(out var perk, out PerkActivateOnDamageHit condition))
            if (
                condition.damageTargetType != DamageTargetType.Self
                && UnitPerksFeature.TriggersByDamage(condition.triggerDamageType, condition.triggerDamageValue, hit.value)
            )
                UnitPerksFeature.CreatePerkActivationEvent(in entity, in hit.unit, perk, hit.unitSourceType);
    }
}

public sealed class PerkActivateOnBulletSpawnSystem : SystemBase, IAdvanceTick
{
    Filter bullets;

    public override void OnConstruct() =>
        bullets = Filter
            .Create("Filter-Perks-PerkActivateOnBulletSpawnSystem")
            .With<BulletPreInitialization>()
            .With<BulletUnitSource>()
            .Without<StopBulletOverridePropagation>()
            .Push();

    public void AdvanceTick(in float deltaTime)
    {
        foreach (var bullet in bullets)
        {
            var (unit, type) = (bullet.Read<BulletUnitSource>().unitSource, bullet.Read<BulletUnitSource>().unitSourceType);
            var target = bullet.Read<BulletPreInitialization>().target;
            bool hasSource = unit.IsAlive();
            var perks = GetFeature<UnitPerksFeature>().GetPerks(hasSource ? unit : bullet);
            while (perks.MoveNext(out var perk, out PerkActivateOnBulletSpawn condition))
            {
                if (!UnitPerksFeature.TriggersByDamage(condition.triggerDamageType, condition.triggerDamageValue, EstimateDamage(in bullet, in target)))
                    continue;
                if (hasSource)
                    UnitPerksFeature.CreatePerkActivationEvent(in bullet, perk, in unit, in unit, in target);
                else
                    UnitPerksFeature.CreatePerkActivationEvent(in bullet, in target, perk, type);
            }
        }
    }

    /// <summary>What the bullet may do to the target. Each call draws anew, and says nothing about what it will do.</summary>
    public static float EstimateDamage(in Entity bullet, in Entity target)
    {
        ref readonly var damage = ref bullet.Read<UnitDamageRuntime>();
        return UnitUtils.GetDamage(in damage, in target) * (damage.useDamageMultiplier ? damage.damageMultiplier : 1f);
    }
}

public sealed class PerkActivateOnDamageSystem : SystemBase, IAdvanceTickPre
{
    Filter hurt;

    public override void OnConstruct() => hurt = Filter.Create("Filter-Perks-PerkActivateOnDamageSystem").With<Damage>().Push();

    public void AdvanceTickPre(in float deltaTime)
    {
        foreach (var unit in hurt)
        {
            if (!(unit.Read<Damage>().regular > 0f))
                continue;
            var perks = GetFeature<UnitPerksFeature>().GetPerks(in unit);
            while (perks.MoveNext<PerkActivateOnDamage>(out var perk, out _))
                UnitPerksFeature.CreatePerkActivationEvent(in unit, in unit, perk, unit.Read<UnitTypeComponent>().unitType);
        }
    }
}
