using Loam.ECS;
using Orrery.Gameplay.Features.Gameplay.Mechanics.UnitPerks.Components;

namespace Orrery.Gameplay.Features.Gameplay.Mechanics.UnitPerks.Systems;

public sealed class PerkActivateOnPeriodTickSystem : SystemBase, IAdvanceTickPre
{
    Filter clocks;

    public override void OnConstruct() => clocks = Filter.Create("Filter-Perks-PerkActivateOnPeriodTickSystem").With<PerkPeriodItem>().Push();

    public void AdvanceTickPre(in float deltaTime)
    {
        foreach (var unit in clocks)
        {
            ref var clock = ref unit.Get<PerkPeriodItem>();
            clock.timeLeft -= deltaTime;
            if (clock.timeLeft > 0f)
                continue;
            clock.timeLeft = clock.period;
            PerkConditions.ActivateOwn<PerkActivateOnPeriod>(in unit);
        }
    }
}

public sealed class PerkActivateOnUnitSpawnSystem : SystemBase, IAdvanceTickPre
{
    Filter units;

    public override void OnConstruct() => units = Filter.Create("Filter-Perks-PerkActivateOnUnitSpawnSystem").With<SpawnUnitEvent>().Push();

    public void AdvanceTickPre(in float deltaTime)
    {
        foreach (var unit in units)
            PerkConditions.ActivateOwn<PerkActivateOnUnitSpawn>(in unit);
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

    static void Activate(in Entity entity, in DamageHit hit, in Entity owner, DamageTargetType side, DamageType kind)
    {
        if (!UnitSkillsFeature.TryGetUnitSkills<PerkActivateOnDamageHit>(in owner, out var perks, out var conditions))
            return;
        for (int i = 0; i < perks.Length; i++)
        {
            var condition = conditions[i];
            if (condition.damageTargetType == side && (condition.damageType & kind) != 0 && UnitPerksFeature.TriggersByDamage(condition.triggerDamageType, condition.triggerDamageValue, hit.value))
                UnitPerksFeature.CreatePerkActivationEvent(in entity, perks[i], in owner, in hit.unitSource, in hit.unit);
        }
    }

    void ActivateForTheDead(in Entity entity, in DamageHit hit)
    {
        var walk = new PerkConditions.Inherited(GetFeature<UnitPerksFeature>(), in entity);
        while (walk.MoveNext(out var perk))
            if (perk.TryRead(out PerkActivateOnDamageHit condition) && condition.damageTargetType != DamageTargetType.Self
                && UnitPerksFeature.TriggersByDamage(condition.triggerDamageType, condition.triggerDamageValue, hit.value))
                UnitPerksFeature.CreatePerkActivationEvent(in entity, in hit.unit, perk, hit.unitSourceType);
    }
}

public sealed class PerkActivateOnBulletSpawnSystem : SystemBase, IAdvanceTick
{
    Filter bullets;

    public override void OnConstruct() => bullets = Filter.Create("Filter-Perks-PerkActivateOnBulletSpawnSystem").With<BulletPreInitialization>().With<BulletUnitSource>().Without<StopBulletOverridePropagation>().Push();

    public void AdvanceTick(in float deltaTime)
    {
        foreach (var bullet in bullets)
        {
            var source = bullet.Read<BulletUnitSource>();
            var target = bullet.Read<BulletPreInitialization>().target;
            if (source.unitSource.IsAlive())
                Activate(in bullet, in source.unitSource, in target);
            else
                ActivateForTheDead(in bullet, in target, source.unitSourceType);
        }
    }

    static void Activate(in Entity bullet, in Entity unit, in Entity target)
    {
        if (!UnitSkillsFeature.TryGetUnitSkills<PerkActivateOnBulletSpawn>(in unit, out var perks, out var conditions))
            return;
        for (int i = 0; i < perks.Length; i++)
            if (UnitPerksFeature.TriggersByDamage(conditions[i].triggerDamageType, conditions[i].triggerDamageValue, PerkConditions.EstimateDamage(in bullet, in target)))
                UnitPerksFeature.CreatePerkActivationEvent(in bullet, perks[i], in unit, in unit, in target);
    }

    void ActivateForTheDead(in Entity bullet, in Entity target, int unitType)
    {
        var walk = new PerkConditions.Inherited(GetFeature<UnitPerksFeature>(), in bullet);
        while (walk.MoveNext(out var perk))
            if (perk.TryRead(out PerkActivateOnBulletSpawn condition)
                && UnitPerksFeature.TriggersByDamage(condition.triggerDamageType, condition.triggerDamageValue, PerkConditions.EstimateDamage(in bullet, in target)))
                UnitPerksFeature.CreatePerkActivationEvent(in bullet, in target, perk, unitType);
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
            if (!(unit.Read<Damage>().regular > 0f) || !UnitSkillsFeature.TryGetUnitSkills<PerkActivateOnDamage>(in unit, out var perks, out _))
                continue;
            for (int i = 0; i < perks.Length; i++)
                UnitPerksFeature.CreatePerkActivationEvent(in unit, in unit, perks[i], unit.Read<UnitTypeComponent>().unitType);
        }
    }
}

static class PerkConditions
{
    /// <summary>All perks of the unit that wait for this act on the unit itself.</summary>
    public static void ActivateOwn<T>(in Entity unit) where T : struct, IStructComponent
    {
        if (!UnitSkillsFeature.TryGetUnitSkills<T>(in unit, out var perks, out _))
            return;
        for (int i = 0; i < perks.Length; i++)
            UnitPerksFeature.CreatePerkActivationEvent(in unit, perks[i], in unit, in unit, in unit);
    }

    /// <summary>What the bullet may do to the target. Each call draws anew, and says nothing about what it will do.</summary>
    public static float EstimateDamage(in Entity bullet, in Entity target)
    {
        ref readonly var damage = ref bullet.Read<UnitDamageRuntime>();
        return UnitUtils.GetDamage(in damage, in target) * (damage.useDamageMultiplier ? damage.damageMultiplier : 1f);
    }

    /// <summary>The perks that a bullet or a hit has from its unit, each with those that come with it.</summary>
    public struct Inherited(UnitPerksFeature feature, in Entity entity)
    {
        readonly StackArray10<int> perks = entity.Read<Gameplay.Core.Units.Components.UnitPerks>().perks;
        int next;
        ChildrenPerks.Item[] children = [];
        int nextChild;

        public bool MoveNext(out DataConfig perk)
        {
            if (nextChild < children.Length)
            {
                perk = children[nextChild++].config!;
                return true;
            }
            while (next < perks.Length)
            {
                if (!feature.TryGetPerkConfig(perks[next++], out perk))
                    continue;
                (children, nextChild) = (perk.Read<ChildrenPerks>().configs ?? [], 0);
                return true;
            }
            perk = null!;
            return false;
        }
    }
}
