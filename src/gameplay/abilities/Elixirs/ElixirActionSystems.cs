using Loam.ECS;

namespace Orrery.Gameplay;

/// <summary>Does one thing that elixirs can do to whatever has activated them, for each activation of the tick that asks for it.</summary>
public abstract class ElixirActionSystem<TAction> : SystemBase
    where TAction : struct, IStructComponent
{
    Filter activations;

    public override void OnConstruct() => activations = Filter.Create($"Filter-{GetType().Name}").With<ElixirActivateEvent>().With<TAction>().Push();

    protected void ApplyAll()
    {
        foreach (var activation in activations)
            if (activation.Read<ElixirActivateEvent>().triggerEntity is var trigger && trigger.IsAlive())
                Apply(in trigger, in activation.Read<TAction>());
    }

    /// <param name="trigger">Alive, but it may lack what the action changes.</param>
    protected abstract void Apply(in Entity trigger, in TAction action);
}

/// <summary>Before the hits of a tick hurt.</summary>
public abstract class ElixirHitSystem<TAction> : ElixirActionSystem<TAction>, IAdvanceTickPre
    where TAction : struct, IStructComponent
{
    public void AdvanceTickPre(in float deltaTime) => ApplyAll();

    protected static void Multiply(in Entity trigger, float multiplier)
    {
        if (trigger.Has<UnitDamageRuntime>())
            BulletUtils.MultiplyDamage(in trigger, multiplier);
        else if (trigger.Has<DamageHit>())
            trigger.Get<DamageHit>().value *= multiplier;
    }
}

public abstract class ElixirTickSystem<TAction> : ElixirActionSystem<TAction>, IAdvanceTick
    where TAction : struct, IStructComponent
{
    public void AdvanceTick(in float deltaTime) => ApplyAll();
}

public sealed class ElixirModifyTriggerEntityDamageInZoneSystem : ElixirHitSystem<ElixirActionModifyTriggerEntityDamageInZone>
{
    Filter zones;

    public override void OnConstruct()
    {
        base.OnConstruct();
        zones = Filter.Create("Filter-ElixirModifyTriggerEntityDamageInZoneSystem-AllZones").With<IsZone>().With<ZoneMapData>().Push();
    }

    protected override void Apply(in Entity trigger, in ElixirActionModifyTriggerEntityDamageInZone action)
    {
        if ((action.ownerType & GetZoneOwnerType(in trigger)) != 0)
            Multiply(in trigger, action.damageMultiplier);
    }

    /// <summary>Of the first zone that holds the place.</summary>
    ElixirZoneOwnerType GetZoneOwnerType(in Entity triggerEntity)
    {
        var place = triggerEntity.GetPosition();
        foreach (var zone in zones)
        foreach (var bounds in zone.Read<ZoneMapData>().zoneBounds)
        {
            if (!bounds.Contains(place))
                continue;
            var owner = UnitUtils.GetOwner(in zone);
            if (owner == UnitUtils.GetOwner(in triggerEntity))
                return ElixirZoneOwnerType.Ally;
            return owner == GetFeature<PlayersFeature>().neutralPlayer ? ElixirZoneOwnerType.Neutral : ElixirZoneOwnerType.Enemy;
        }
        return ElixirZoneOwnerType.None;
    }
}

public sealed class ElixirModifyTriggerEntityDamageSystem : ElixirHitSystem<ElixirActionModifyTriggerEntityDamage>
{
    protected override void Apply(in Entity trigger, in ElixirActionModifyTriggerEntityDamage action) => Multiply(in trigger, action.damageMultiplier);
}

public sealed class ElixirModifyBuildingBuildTimeSystem : ElixirTickSystem<ElixirActionModifyBuildingBuildTime>
{
    protected override void Apply(in Entity trigger, in ElixirActionModifyBuildingBuildTime action)
    {
        if (!trigger.Has<BuildingUpgradeInProgress>())
            return;
        ref var work = ref trigger.Get<BuildingUpgradeInProgress>();
        if ((action.buildType & (work.isUpgrade ? ElixirBuildingBuildType.Upgrade : ElixirBuildingBuildType.Build)) == 0)
            return;
        work.time *= action.buildTimeMultiplier;
        work.timer *= action.buildTimeMultiplier;
    }
}

public sealed class ElixirModifyManaProductionTimeSystem : ElixirTickSystem<ElixirActionModifyManaProductionTime>
{
    protected override void Apply(in Entity trigger, in ElixirActionModifyManaProductionTime action)
    {
        if (trigger.Has<ManaProductionTimer>())
            trigger.Get<ManaProductionTimer>().value *= action.manaProductionTimeMultiplier;
    }
}

public sealed class ElixirModifyFireRangeSystem : ElixirTickSystem<ElixirActionModifyFireRange>
{
    protected override void Apply(in Entity trigger, in ElixirActionModifyFireRange action)
    {
        if (trigger.Has<UnitFireRange>())
            trigger.Get<UnitFireRange>().value *= action.fireRangeMultiplier;
    }
}

public sealed class ElixirModifyUnitProductionTimeSystem : ElixirTickSystem<ElixirActionModifyUnitProductionTime>
{
    protected override void Apply(in Entity trigger, in ElixirActionModifyUnitProductionTime action)
    {
        if (!trigger.Has<BuildingProductionCooldown>())
            return;
        ref var rest = ref trigger.Get<BuildingProductionCooldown>();
        rest.value *= action.unitProductionTimeMultiplier;
        rest.time *= action.unitProductionTimeMultiplier;
    }
}

public sealed class ElixirModifyBuildingCostSystem : ElixirTickSystem<ElixirActionModifyBuildingCost>
{
    protected override void Apply(in Entity trigger, in ElixirActionModifyBuildingCost action) =>
        trigger.Get<ManaBuildingCostAdditional>().costAdditional += action.costAddition;
}

public sealed class ElixirModifyPeriodicalHealthImpactSystem : ElixirTickSystem<ElixirActionModifyPeriodicalHealthImpact>
{
    protected override void Apply(in Entity trigger, in ElixirActionModifyPeriodicalHealthImpact action) =>
        trigger.Set(
            new PeriodicalHealthImpact
            {
                healthChangeRate = action.impactRate,
                duration = action.impactDuration,
                timeLeft = action.impactDuration,
                timeWithoutDamageForActivation = action.timeWithoutDamageForActivation,
            }
        );
}

public sealed class ElixirModifyHealEfficiencyBuildingsSystem : ElixirTickSystem<ElixirActionModifyHealEfficiencyBuildings>
{
    protected override void Apply(in Entity trigger, in ElixirActionModifyHealEfficiencyBuildings action)
    {
        float known = trigger.Has<PlayerHealEfficiencyBuildings>() ? trigger.Read<PlayerHealEfficiencyBuildings>().healMultiplier : 1f;
        trigger.Set(new PlayerHealEfficiencyBuildings { healMultiplier = known * action.healEfficiencyMultiplier });
    }
}

public sealed class ElixirModifyHealEfficiencyUnitsSystem : ElixirTickSystem<ElixirActionModifyHealEfficiencyUnits>
{
    protected override void Apply(in Entity trigger, in ElixirActionModifyHealEfficiencyUnits action)
    {
        float known = trigger.Has<PlayerHealEfficiencyUnits>() ? trigger.Read<PlayerHealEfficiencyUnits>().healMultiplier : 1f;
        trigger.Set(new PlayerHealEfficiencyUnits { healMultiplier = known * action.healEfficiencyMultiplier });
    }
}

public sealed class ElixirModifyZoneCatchTimeSystem : ElixirTickSystem<ElixirActionModifyZoneCatchTime>
{
    protected override void Apply(in Entity trigger, in ElixirActionModifyZoneCatchTime action)
    {
        float known = trigger.Has<ZoneCatchTimeModifier>() ? trigger.Read<ZoneCatchTimeModifier>().timeMultiplier : 1f;
        trigger.Set(new ZoneCatchTimeModifier { timeMultiplier = known * action.catchTimeMultiplier });
    }
}
