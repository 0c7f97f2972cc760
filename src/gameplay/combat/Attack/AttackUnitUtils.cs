namespace Orrery.Gameplay;

/// <summary>
/// Decides which targets a unit can attack, at which distance and from where. Distances ignore height unless a comment says otherwise. The methods only
/// read the state, so several threads can call them at once.
/// </summary>
public static partial class AttackUnitUtils
{
    // Added to the square of the melee range, so that it mostly helps units with a short range.
    const float meleeAllowance = 2.5f;

    // How much closer than its sight range a unit moves to a building that it only remembers.
    const float sightMargin = 2.5f;

    public static float GetRadius(in Entity unit) =>
        unit.Has<NavMeshAgentProperties>() ? unit.Read<NavMeshAgentProperties>().radiusIdle : unit.Read<UnitRadius>().value;

    /// <param name="position">Where the source is, or would be.</param>
    public static bool CanHitMelee(in Entity source, float3 position, in Entity target)
    {
        float reach = GetRadius(in source) + GetRadius(in target) + source.Read<UnitFireRangeRuntime>().value;
        return GetDistanceSqr(position, target.GetPosition()) <= reach * reach + meleeAllowance;
    }

    /// <summary>Returns the building that a last-seen copy stands for, which may no longer exist. Other targets are returned unchanged.</summary>
    public static Entity GetRealTarget(in Entity target) => target.IsAlive() && target.Has<IsShadowCopy>() ? target.Read<IsShadowCopy>().entity : target;

    /// <param name="rangeFactor">Factor on the range of shots. Melee attacks ignore it.</param>
    public static bool IsTargetInRange(in Entity unit, in Entity target, float rangeFactor) =>
        IsTargetInRange(in unit, unit.GetPosition(), in target, rangeFactor);

    /// <inheritdoc cref="IsTargetInRange(in Entity, in Entity, float)"/>
    /// <param name="position">Where the unit is, or would be.</param>
    public static bool IsTargetInRange(in Entity unit, float3 position, in Entity target, float rangeFactor)
    {
        if (unit.Has<IsUnitMelee>())
            return CanHitMelee(in unit, position, in target);
        float radius = GetRadius(in target);
        float reach = (radius + unit.Read<UnitFireRangeRuntime>().value) * rangeFactor;
        if (IsOutOfSight(in unit, in target, reach))
            reach = unit.Read<FogOfWarRangeRuntime>().value - sightMargin;
        float minimum = unit.Read<UnitFireMinRange>().value;
        if (minimum > 0f)
            minimum -= radius;
        float distance = GetDistanceSqr(position, target.GetPosition());
        return distance <= reach * reach && distance >= minimum * minimum;
    }

    /// <summary>Changes the unit's attack range permanently, and a healer's healing range.</summary>
    public static void MultiplyReach(in Entity unit, float factor)
    {
        if (unit.Has<UnitFireRange>())
            unit.Get<UnitFireRange>().value *= factor;
        if (unit.Has<HealInRangeRuntime>())
            unit.Get<HealInRangeRuntime>().range *= factor;
    }

    /// <summary>Returns the position from which the source can attack the target if it moves straight towards it.</summary>
    public static float3 GetPositionNearestToTarget(in Entity source, in Entity target, float rangeFactor)
    {
        float3 from = source.GetPosition(),
            to = target.GetPosition();
        float distance = GetRadius(in target);
        if (!source.Has<IsUnitMelee>())
        {
            float reach = source.Read<UnitFireRangeRuntime>().value;
            if (IsOutOfSight(in source, in target, reach))
                reach = source.Read<FogOfWarRangeRuntime>().value - sightMargin;
            distance = reach * rangeFactor - distance;
            float minimum = source.Read<UnitFireMinRange>().value;
            if (minimum > 0f && math.distancesq(from, to) <= minimum * minimum)
                distance = minimum;
        }
        return to + math.normalize(from - to) * distance;
    }

    /// <summary>
    /// Returns the position to which the source goes to attack the target. If there are rocks at the nearest one, this is the target itself: from beside the
    /// rocks, the source might never reach it.
    /// </summary>
    public static float3 GetAttackPosition(in Entity source, in Entity target, float rangeFactor)
    {
        var position = GetPositionNearestToTarget(in source, in target, rangeFactor);
        // Melee units go to the target anyway, and all attackers of a building would go to the same side of it.
        if (source.Has<IsUnitMelee>() || target.Has<IsBuilding>() || target.Has<IsShadowCopy>())
            return position;
        var to = target.GetPosition();
        ref readonly var agent = ref source.Read<NavMeshAgentProperties>();
        bool isStepBack = GetDistanceSqr(position, to) > GetDistanceSqr(source.GetPosition(), to);
        return isStepBack || PathfindingUtils.IsOnNavMesh(Worlds.current.GetFeature<PathfindingFeature>()!, agent.areas, agent.agentTypeId, position)
            ? position
            : to;
    }

    /// <summary>
    /// Returns the position nearest to <see cref="GetAttackPosition"/> to which the source can go. Some targets, such as flyers above rocks, are out of range
    /// even there.
    /// </summary>
    public static float3 GetReachablePosition(in Entity source, in Entity target) =>
        PathfindingUtils.GetNearestOnNavMesh(in source, GetAttackPosition(in source, in target, rangeFactor: 1f));

    /// <summary>A unit in mist can only attack enemies whose team also has a unit in the same mist.</summary>
    public static bool IsRangeAttackAllowedInMist(in Entity attackerEntity, in Entity targetEntity)
    {
        if (!attackerEntity.IsAlive() || !targetEntity.IsAlive())
            return false;
        Entity own = attackerEntity.Read<ObjectMistZone>().mistZone,
            other = targetEntity.Read<ObjectMistZone>().mistZone;
        if (own.IsEmpty() || own == other || !own.IsAlive())
            return true;
        int flags = own.Read<MistZoneMapData>().playerFlags;
        return IsInMist(flags, in attackerEntity) && IsInMist(flags, in targetEntity);
    }

    /// <summary>Returns the point where units leave a building: its door or, without one, a point beside it in the direction of the target.</summary>
    public static float3 GetSpawnPoint(in Entity building, Constraint constraints, float3 targetPos)
    {
        var position = building.GetPosition();
        if (Worlds.current.GetFeature<PathfindingFeature>() is not { } pathfinding)
            return position;
        if (!building.Has<BuildingPoint>())
        {
            var beside = position + math.normalize(targetPos - position);
            return pathfinding.GetGraphByIndex<NavMeshGraph>(0)?.GetNearest(beside, constraints).worldPosition ?? beside;
        }
        ref readonly var door = ref building.Read<BuildingPoint>();
        var outside = GridGraphUtilities.GetDirection(door.direction) * (door.range <= 0f ? 1f : door.range);
        // Buildings of the player on the right are mirrored, including their doors.
        if (UnitUtils.GetOwner(in building) is var owner && owner.IsAlive() && owner.Read<PlayerRotation>().scaleFactor < 0f)
            outside.x = -outside.x;
        outside += position;
        return pathfinding.GetNearest(position, constraints).graph?.GetNearest(outside, constraints).worldPosition ?? outside;
    }

    static bool IsOutOfSight(in Entity unit, in Entity target, float reach) =>
        target.Has<IsShadowCopy>()
        && reach > unit.Read<FogOfWarRangeRuntime>().value
        && !Worlds.current.GetFeature<FogOfWarFeature>()!.IsPointVisibleToPlayer(target.GetPosition(), UnitUtils.GetOwner(in unit));

    static bool IsInMist(int playerFlags, in Entity unit) => (playerFlags >> (int)PlayerUtils.GetTeam(UnitUtils.GetOwner(in unit)) & 1) != 0;

    static float GetDistanceSqr(float3 a, float3 b)
    {
        float x = a.x - b.x,
            z = a.z - b.z;
        return x * x + z * z;
    }
}
