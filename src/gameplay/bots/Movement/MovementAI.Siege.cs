namespace Orrery.Gameplay;

// The way to an enemy's main base: fighters gather on it, march together, and wait once more before the first tower. One by one
// they would die there.
public sealed partial class MovementAI
{
    /// <summary>How far from the place those may stand who have gathered.</summary>
    const float gatheringRange = 20f;

    /// <summary>From the edge of a tower's reach.</summary>
    const float safeDistance = 8f;

    /// <summary>How far the first may be ahead of the middle one on a march.</summary>
    const float stride = 20f;

    /// <summary>Whoever comes while others fight on does not wait.</summary>
    const float stormDuration = 12f;

    // The way is looked at in steps of such a length.
    const float step = 5f;

    // Found anew by each thought, since towers rise and fall. All are distances on the way.
    readonly List<float3> way = [];
    readonly List<float> marching = [];
    float gatheringAt,
        firstTowerAt,
        marchTo;

    /// <summary>Where fighters wait for each other, and new ones go.</summary>
    public float3 gatheringPlace => player.Read<MovementAIState>().gatheringPlace;

    /// <summary>Those who wait there are enough for an attack, or to join it.</summary>
    bool isWaveReady;

    void PlanSiege(float deltaTime)
    {
        FindWay();
        firstTowerAt = FindFirstTower();
        gatheringAt = math.min(way.Count * step * container.gatheringPlace, firstTowerAt);
        float gathered = 0f,
            all = 0f;
        int count = 0,
            waiting = 0,
            besiegers = 0,
            attackers = 0;
        marching.Clear();
        foreach (var unit in bots.walkers)
        {
            if (!IsOwn(in unit))
                continue;
            float worth = TacticAI.GetUnitDamagePerSecond(in unit) * UnitUtils.GetHealth(in unit);
            all += worth;
            count++;
            if (IsBesieger(in unit))
            {
                besiegers++;
                if (DistanceOnWay(unit.GetPosition()) is var distance && distance < firstTowerAt + step)
                    InsertSorted(marching, distance, static (in float a, in float b) => a < b);
                else
                    attackers++;
            }
            else if (HasGathered(in unit))
                (gathered, waiting) = (gathered + worth, waiting + 1);
        }
        ref var state = ref player.Get<MovementAIState>();
        state.gatheringPlace = PlaceAt(gatheringAt);
        state.gatheringTime = container.strategyAI.isPressing && besiegers == 0 ? state.gatheringTime + deltaTime : 0f;
        isWaveReady =
            waiting >= math.min(container.waveCount, (count + 1) / 2)
            && (besiegers > 0 || gathered > all * container.gatheredShare || state.gatheringTime > container.maxTimeToGatherForSiege);
        float middle = marching.Count > 0 ? marching[marching.Count / 2] : 0f;
        // Not all: new fighters set out all the time.
        if (marching.Count > 0 && marching[marching.Count * 3 / 5] >= firstTowerAt - stride)
            state.stormTime = stormDuration;
        else if (attackers < container.waveCount)
            state.stormTime -= deltaTime;
        marchTo = state.stormTime > 0f || container.strategyAI.isStriking ? float.MaxValue : middle + stride;
    }

    bool IsBesieger(in Entity unit) => unit.Has<UnitMovementAIState>() && IsEnemyMainBase(unit.Read<UnitMovementAIState>().point.entity);

    /// <summary>Who stands farther ahead, after a skirmish or a lost attack, needn't come back for the next one.</summary>
    bool HasGathered(in Entity unit) => DistanceOnWay(unit.GetPosition()) > gatheringAt - gatheringRange;

    /// <summary>Who is on his way there goes on. Against a beaten side nobody waits for others.</summary>
    bool MayBesiege(in Entity unit, in Entity enemy) =>
        container.strategyAI.isOverwhelming
        || container.strategyAI.isStriking
        || (isWaveReady && HasGathered(in unit))
        || (earlier.TryGetValue(unit, out var before) && before.target == enemy);

    /// <summary>Where a unit that attacks a main base goes next.</summary>
    float3 FindNextPlace(in Entity unit, float3 target) =>
        marchTo == float.MaxValue || DistanceOnWay(unit.GetPosition()) > firstTowerAt + step ? target : PlaceAt(marchTo);

    void FindWay()
    {
        way.Clear();
        var home = container.playerBase.GetPosition();
        way.Add(home);
        var path = container.pathfindingFeature.CalculatePath(home, FindEnemyMainBase(), Constraint.Default with { graphMask = 1 }, cacheEnabled: true);
        float left = step;
        for (int i = 1; i < (path.navMeshPoints?.Count ?? 0); i++)
        {
            float3 from = path.navMeshPoints![i - 1],
                to = path.navMeshPoints[i];
            float leg = math.distance(from, to);
            for (; left <= leg; left += step)
                way.Add(from + (to - from) * (left / leg));
            left -= leg;
        }
        path.Recycle();
    }

    float3 PlaceAt(float distance) => way[math.min((int)(distance / step), way.Count - 1)];

    float DistanceOnWay(float3 position)
    {
        int nearest = 0;
        for (int i = 1; i < way.Count; i++)
            if (PlanarDistance(way[i], position) < PlanarDistance(way[nearest], position))
                nearest = i;
        return nearest * step;
    }

    float FindFirstTower()
    {
        for (int i = 0; i < way.Count; i++)
            if (IsInReachOfTower(way[i]))
                return math.max(0, i - 1) * step;
        return way.Count * step;
    }

    bool IsInReachOfTower(float3 place)
    {
        foreach (var building in bots.activeBuildings)
            if (
                building.Has<UnitCanAttack>()
                && IsHostile(in building)
                && building.Read<UnitFireRangeRuntime>().value + safeDistance is var reach
                && PlanarDistance(building.GetPosition(), place) < reach * reach
            )
                return true;
        return false;
    }
}
