namespace Orrery.Gameplay;

// Who goes where: the most interesting point first, with as many of the nearest units as it takes to win there.
public sealed partial class MovementAI
{
    const float emergencyCourage = 1.2f;

    /// <summary>Who hunts an intruder should win without losses, but the rest has better things to do.</summary>
    const float intruderCourage = 0.5f;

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
            if (container.strategyAI.hasBrokenOff && IsEnemyMainBase(in task.point.entity))
            {
                unit.Remove<UnitMovementAIState>();
                continue;
            }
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
            if (points[i] is { isActive: true } point && point.entity.IsAlive() && !(container.strategyAI.isPressing && IsForLater(in point)))
                InsertSorted(ranked, in point, IsBetter);
    }

    /// <summary>Whoever can take the main base needs no zones of its owner.</summary>
    bool IsForLater(in MovementAIState.Point point) => !point.emergency && point.entity.Has<IsZone>() && IsHostile(in point.entity);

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
        // Everybody who is free goes along to an enemy's main base: a few would only scratch it.
        if (point.emergency || (last < 0 && point.interestFactor == intruderInterest) || IsEnemyMainBase(in point.entity))
            last = candidates.Count - 1;
        if (last >= 0)
            AssignFirst(last + 1, in point);
        return point.emergency || candidates.Count > 0 || IsEnemyMainBase(in point.entity);
    }

    bool IsEnemyMainBase(in Entity entity) => IsHostile(in entity) && entity.Read<UnitTypeComponent>().unitType == UnitType.MainBase;

    /// <summary>
    /// Takes units off their tasks, but not those who have something as good to do. A call for help reaches only who is near:
    /// with each skirmish at home, an attack would fall apart.
    /// </summary>
    void CollectCandidates(in MovementAIState.Point point)
    {
        float reach = container.maxDistanceToAttackEmergencyPoint * container.maxDistanceToAttackEmergencyPoint;
        bool isSiege = IsEnemyMainBase(in point.entity);
        bool doBesiegersStay = container.strategyAI.isPressing && point.interestFactor == intruderInterest;
        candidates.Clear();
        foreach (var unit in bots.walkers)
        {
            float distance = PlanarDistance(unit.GetPosition(), point.position);
            if (
                !IsOwn(in unit)
                || (point.emergency && distance > reach)
                || (isSiege && !MayBesiege(in unit, in point.entity))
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

    /// <summary>How many of the nearest it takes to kill before being killed, less one; -1 when all together are too weak.</summary>
    int FindStrongEnough(in MovementAIState.Point point, out float timeToKillUs)
    {
        timeToKillUs = 0f;
        float ownDps = 0f,
            ownHealth = 0f,
            enemyDps = 0f,
            enemyHealth = 0f;
        float courage =
            point.emergency ? emergencyCourage
            : point.interestFactor == intruderInterest ? intruderCourage
            : 1f;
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
            ownDps += one.dps * courage;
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
        // Those who besiege a main base march together.
        bool isHostile = IsHostile(in point.entity) && point.interestFactor != intruderInterest && !IsEnemyMainBase(in point.entity);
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
                : math.min(longest - task.timeToMove, container.maxTimeToGather);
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
