namespace Orrery.Gameplay;

public sealed class AutoMoveToTargetSystemV2 : SystemBase, IAdvanceTick
{
    Filter units;

    public override void OnConstruct() =>
        units = Filter
            .Create("Filter-AutoMoveToTargetSystem")
            .With<IsActive>()
            .With<IsActiveForPlayerCommands>()
            .With<AutoAttackRange>()
            .With<UnitCanMove>()
            .Without<ManualAttackTarget>()
            .Without<AttackTargets>()
            .Without<UnitIsMoving>()
            .Without<UnitIsHold>()
            .Without<UnitHasManualCommand>()
            .Without<UnitHasOrder>()
            .Push();

    public void AdvanceTick(in float deltaTime)
    {
        foreach (var unit in units)
        {
            var position = unit.GetPosition();
            var target = FindTarget(in unit, position);
            // Targets within range are found by the target search.
            if (!target.IsAlive() || AttackUnitUtils.IsTargetInRange(in unit, in target, rangeFactor: 1f))
                continue;
            unit.Set(new ManualAttackTarget { entity = target, lastKnownPosition = target.GetPosition() });
            if (!unit.Has<AutoAttackRangeStartPoint>())
                unit.Set(new AutoAttackRangeStartPoint { value = position });
        }
    }

    Entity FindTarget(in Entity unit, float3 position)
    {
        float range = unit.Read<AutoAttackRange>().range;
        var source = SourceUnit.Of(in unit, range);
        var near = this.GetFeature<UnitAttackFeature>()!.search.Find(in source);
        if (near.Length == 0)
            return Entity.Empty;
        var filter = new AttackUnitUtils.TargetFilter
        {
            entity = unit,
            entityOwner = source.owner,
            checkAutoAttackDisallow = true,
        };
        var question = new AttackUnitUtils.TargetQuestion(position) { maxDistance = range };
        var target = AttackUnitUtils.GetNearestUnitTarget(in near, in filter, in question);
        for (int i = 0; target.IsAlive() && IsUnreachable(in unit, in target); i++)
        {
            filter.useExcept = true;
            filter.except.Resize(i + 1);
            filter.except[i] = target;
            target = AttackUnitUtils.GetNearestUnitTarget(in near, in filter, in question);
        }
        return target;
    }

    /// <summary>Whether the unit would only go to the rocks below a flyer, and back again.</summary>
    static bool IsUnreachable(in Entity unit, in Entity target) =>
        !target.Has<IsBuilding>()
        && !AttackUnitUtils.IsTargetInRange(in unit, in target, rangeFactor: 1f)
        && !AttackUnitUtils.IsTargetInRange(in unit, AttackUnitUtils.GetReachablePosition(in unit, in target), in target, rangeFactor: 1f);
}
