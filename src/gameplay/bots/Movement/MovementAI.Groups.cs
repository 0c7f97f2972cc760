using Loam.ECS;

namespace Orrery.Gameplay;

// Who goes where: the most interesting point first, with as many of the nearest units as it takes to win there.
public sealed partial class MovementAI
{
    const float emergencyCourage = 1.2f;

    readonly List<MovementAIState.Point> ranked = [];
    readonly List<BestUnitData> candidates = [];
    readonly List<Entity> idle = [];
    readonly Dictionary<Entity, (Entity target, float wait)> earlier = [];

    readonly record struct BestUnitData(Entity unit, float dps, float health, float distanceSqr);

    void SetUnitOrders(float deltaTime)
    {
        RankPoints();
        earlier.Clear();
        foreach (var unit in bots.walkers)
        {
            if (!IsOwn(in unit) || !unit.Has<UnitMovementAIState>())
                continue;
            ref var task = ref unit.Get<UnitMovementAIState>();
            earlier[unit] = (task.point.entity, task.timeToMove);
            if (task.reassignTimer > 0f)
                task.reassignTimer -= deltaTime;
        }
        foreach (var point in ranked)
            if ((container.strategyAI.isPressing || !IsEnemyMainBase(in point.entity)) && !AssignUnitsForPoint(in point))
                return;
    }

    void RankPoints()
    {
        ref readonly var points = ref player.Read<MovementAIState>().pointsOfInterest;
        ranked.Clear();
        for (int i = 0; i < mostPoints; i++)
            if (points[i].isActive && points[i].entity.IsAlive())
                InsertSorted(ranked, points[i], IsBetter);
    }

    static bool IsBetter(in MovementAIState.Point a, in MovementAIState.Point b)
    {
        if (a.emergency != b.emergency)
            return a.emergency;
        return a.interestFactor != b.interestFactor ? a.interestFactor > b.interestFactor : a.distanceFromBaseSqr < b.distanceFromBaseSqr;
    }

    /// <summary>False when no unit is left to be sent.</summary>
    bool AssignUnitsForPoint(in MovementAIState.Point point)
    {
        CollectCandidates(in point);
        int last = FindStrongEnough(in point, out float timeToKillUs);
        if (last < 0 && IsSquad(timeToKillUs))
            last = candidates.Count - 1;
        // Everybody who is free goes along to an enemy's main base: a few would only scratch it. Nobody stays behind when one's own is attacked.
        if (point.emergency || point.interestFactor == intruderInterest || IsEnemyMainBase(in point.entity))
            last = candidates.Count - 1;
        if (last >= 0)
            AssignFirst(last + 1, in point);
        return point.emergency || candidates.Count > 0;
    }

    bool IsEnemyMainBase(in Entity entity) => IsHostile(in entity) && entity.Read<UnitTypeComponent>().unitType == UnitType.MainBase;

    /// <summary>
    /// Takes units off their tasks, but not those who have something as good to do. A call for help reaches only who is near:
    /// with each skirmish at home, an attack would fall apart.
    /// </summary>
    void CollectCandidates(in MovementAIState.Point point)
    {
        float reach = container.maxDistanceToAttackEmergencyPoint * container.maxDistanceToAttackEmergencyPoint;
        bool areFewAtHome = IsEnemyMainBase(in point.entity) && CountAtHome() < container.waveCount;
        bool doBesiegersStay = container.strategyAI.isPressing && point.interestFactor == intruderInterest;
        candidates.Clear();
        foreach (var unit in bots.walkers)
        {
            float distance = PlanarDistance(unit.GetPosition(), point.position);
            if (
                !IsOwn(in unit)
                || (point.emergency && distance > reach)
                || (areFewAtHome && IsAtHome(in unit))
                || (doBesiegersStay && IsNearerToEnemy(in unit))
            )
                continue;
            if (unit.Has<UnitMovementAIState>())
            {
                ref readonly var task = ref unit.Read<UnitMovementAIState>();
                if (task.reassignTimer > 0f && task.point.entity.IsAlive() && task.point.interestFactor >= point.interestFactor && !point.emergency)
                    continue;
                unit.Remove<UnitMovementAIState>();
            }
            var data = new BestUnitData(unit, TacticAI.GetUnitDamagePerSecond(in unit), unit.Read<UnitHealth>().value, distance);
            InsertSorted(candidates, data, static (in BestUnitData a, in BestUnitData b) => a.distanceSqr < b.distanceSqr);
        }
    }

    /// <summary>One enemy who slips through must not end a siege.</summary>
    bool IsNearerToEnemy(in Entity unit) =>
        PlanarDistance(unit.GetPosition(), FindEnemyMainBase()) < PlanarDistance(unit.GetPosition(), container.playerBase.GetPosition());

    /// <summary>One by one, new fighters would die on their way to an attack.</summary>
    int CountAtHome()
    {
        int count = 0;
        foreach (var unit in bots.walkers)
            if (IsOwn(in unit) && IsAtHome(in unit))
                count++;
        return count;
    }

    bool IsAtHome(in Entity unit) => PlanarDistance(unit.GetPosition(), container.playerBase.GetPosition()) < container.homeRange * container.homeRange;

    /// <summary>How many of the nearest it takes to kill before being killed, less one; -1 when all together are too weak.</summary>
    int FindStrongEnough(in MovementAIState.Point point, out float timeToKillUs)
    {
        timeToKillUs = 0f;
        float ownDps = 0f,
            ownHealth = 0f,
            enemyDps = 0f,
            enemyHealth = 0f;
        bool isEvaluated = false;
        for (int i = 0; i < candidates.Count; i++)
        {
            var one = candidates[i];
            if (one.unit == point.entity)
                continue;
            if (!isEvaluated)
            {
                isEvaluated = true;
                var danger = container.tacticAI.GetMaxDamagePerSecondAndHealth(one.unit, point.position);
                if (float.IsNaN(danger.damagePerSecond) || float.IsNaN(danger.health))
                    continue;
                (enemyDps, enemyHealth) = (danger.damagePerSecond, danger.health);
            }
            ownDps += one.dps * (point.emergency ? emergencyCourage : 1f);
            ownHealth += one.health;
            if (ownDps == 0f)
                continue;
            timeToKillUs = enemyDps == 0f ? float.MaxValue : ownHealth / enemyDps;
            if (timeToKillUs > enemyHealth / ownDps)
                return i;
        }
        return -1;
    }

    bool IsSquad(float timeToKillUs) =>
        container.minSquadCount >= 1
        && container.minSquadLifetimeDuration > 0f
        && candidates.Count >= container.minSquadCount
        && timeToKillUs >= container.minSquadLifetimeDuration;

    /// <summary>
    /// The farthest starts at once, the others so much later that all arrive together. Who was sent there before does not
    /// begin to wait anew: with each new unit behind it, the front would stand for ever.
    /// </summary>
    void AssignFirst(int count, in MovementAIState.Point point)
    {
        bool isHostile = IsHostile(in point.entity) && point.interestFactor != intruderInterest;
        float longestWait = IsEnemyMainBase(in point.entity) ? container.maxTimeToGatherForSiege : container.maxTimeToGather;
        var target = point.entity.GetPosition();
        float longest = 0f;
        for (int i = 0; i < count; i++)
        {
            var unit = candidates[i].unit;
            float speed = isHostile ? unit.Read<Speed>().value : 0f;
            float time = speed > 0f ? MathF.Sqrt(PlanarDistance(unit.GetPosition(), target)) / speed : 0f;
            longest = math.max(longest, time);
            unit.Set(
                new UnitMovementAIState
                {
                    point = point,
                    updateMoveOrderTimer = DrawOrderTimer(),
                    reassignTimer = container.holdOrderDuration,
                    timeToMove = time,
                }
            );
        }
        for (int i = 0; longest > 0f && i < count; i++)
        {
            if (!candidates[i].unit.Has<UnitMovementAIState>())
                continue;
            ref var task = ref candidates[i].unit.Get<UnitMovementAIState>();
            task.timeToMove =
                earlier.TryGetValue(candidates[i].unit, out var before) && before.target == point.entity ? before.wait
                : candidates[i].unit.Has<UnitReceiveDamageInfo>() ? 0f
                : math.min(longest - task.timeToMove, longestWait);
        }
    }

    delegate bool Before<T>(in T a, in T b);

    // Equal ones keep their order, which every peer needs alike; the lists are short.
    static void InsertSorted<T>(List<T> list, in T item, Before<T> isBefore)
    {
        int at = list.Count;
        while (at > 0 && isBefore(item, list[at - 1]))
            at--;
        list.Insert(at, item);
    }
}
