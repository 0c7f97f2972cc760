using Loam.ECS;
using Orrery.Gameplay.Features.Gameplay.Mechanics.UnitAttack.Systems;

namespace Orrery.Gameplay.Features.Gameplay.Mechanics.UnitAutoAttack.Systems;

public sealed class AutoMoveToTargetSystemV2 : SystemBase, IAdvanceTick
{
    readonly TargetSearch search = new();
    Filter units, targets;

    public override void OnConstruct()
    {
        units = Filter.Create("Filter-AutoMoveToTargetSystem").With<IsActive>().With<IsActiveForPlayerCommands>().With<AutoAttackRange>().With<UnitCanMove>()
            .Without<ManualAttackTarget>().Without<AttackTargets>().Without<UnitIsMoving>().Without<UnitIsHold>().Without<UnitHasManualCommand>().Without<UnitHasOrder>().Push();
        targets = Filter.Create("Filter-SearchTargetSystem-collisionUnits").With<IsUnit>().With<UnitDamagable>().Without<IsShadowCopy>().Push();
    }

    public void AdvanceTick(in float deltaTime)
    {
        if (units.Count == 0)
            return;
        search.Prepare(targets);
        foreach (var unit in units)
        {
            var position = unit.GetPosition();
            var target = FindTarget(in unit, position);
            // Whoever is in reach already is found by the target search.
            if (!target.IsAlive() || AttackUnitUtils.IsTargetInRange(in unit, in target, rangeFactor: 1f))
                continue;
            unit.Set(new ManualAttackTarget { entity = target, lastKnownPosition = target.GetPosition() });
            if (!unit.Has<AutoAttackRangeStartPoint>())
                unit.Set(new AutoAttackRangeStartPoint { value = position });
        }
    }

    Entity FindTarget(in Entity unit, float3 position)
    {
        var source = new SourceUnit
        {
            source = unit,
            owner = unit.Read<Owner>().player,
            isHealer = unit.Has<HealInRangeRuntime>(),
            position = new float2(position.x, position.z),
            maxDistance = unit.Read<AutoAttackRange>().range,
        };
        var near = search.Find(in source);
        if (near.Length == 0)
            return Entity.Empty;
        var filter = new AttackUnitUtils.TargetFilter { entity = unit, entityOwner = source.owner, checkAutoAttackDisallow = true };
        return AttackUnitUtils.GetNearestUnitTarget(in near, in unit, position, in filter, source.maxDistance, minDistance: -1f, coneAngle: 0f, checkHealAbility: false, checkConnection: false);
    }
}

public sealed class AutoMoveReturnSystem : SystemBase, IAdvanceTick
{
    Filter units;

    public override void OnConstruct() => units = Filter.Create("Filter-AutoMoveReturnSystem").With<AutoAttackRangeStartPoint>().Push();

    public void AdvanceTick(in float deltaTime)
    {
        float most = this.GetFeature<UnitAutoAttackFeature>()!.autoAttackMaxRange;
        foreach (var unit in units)
        {
            var start = unit.Read<AutoAttackRangeStartPoint>().value;
            // A player's command ends the chase, and the unit stays where that leads.
            if (unit.Has<IsUnitManualMove>())
            {
                unit.Remove<AutoAttackRangeStartPoint>();
                continue;
            }
            if (math.distancesq(unit.GetPosition(), start) <= most * most)
                continue;
            unit.Remove<ManualAttackTarget>();
            UnitMovementUtils.CalculatePath(in unit, start, this.GetFeature<PlayerMoveUnitsFeature>()!.pathTimer, stopUnit: false, isManualCommand: false, stopUnitHold: false, maxDistance: 1f);
            unit.Remove<AutoAttackRangeStartPoint>();
        }
    }
}
