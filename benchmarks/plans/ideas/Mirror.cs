using Hollin;
using Loam.ECS;
using Orrery.Gameplay;

namespace Orrery.Benchmarks.Plans;

/// <summary>Answers the other's moves: calls whom he sees, and stands with everybody where the other would stand in his place. Builds nothing.</summary>
sealed class Mirror : Plan
{
    /// <summary>Where the other's fighters were last seen.</summary>
    float3? seenAt;

    protected override void TakeStep()
    {
        var seen = SeenEnemies().ToList();
        if (seen.Count > 0)
            seenAt = seen.Aggregate(float3.zero, static (sum, unit) => sum + unit.GetPosition()) / seen.Count;
        var kinds = seen.Select(static unit => unit.Read<UnitTypeComponent>().unitType).Distinct().ToList();
        CallAny(gatheringPlace, kinds.Count > 0 && !IsFull() ? card => kinds.Contains(card.type) : null);
        AttackWithAll(seenAt is { } place ? Reflect(place) : gatheringPlace);
    }

    /// <summary>As the map does it: turned, or mirrored along the line between the halls.</summary>
    float3 Reflect(float3 place) => new(math.abs(home.x + there.x) < 1f ? -place.x : place.x, place.y, math.abs(home.z + there.z) < 1f ? -place.z : place.z);
}
