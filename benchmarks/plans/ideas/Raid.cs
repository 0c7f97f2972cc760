using Hollin;
using Loam.ECS;
using Orrery.Gameplay;

namespace Orrery.Benchmarks.Plans;

/// <summary>Never fights an army: his quickest go for mines and yards behind it, the others guard the hall, until the other has suffered enough.</summary>
sealed class Raid : Plan
{
    const float enough = 180f;
    const int mostRaiders = 6,
        wave = 16;

    protected override void TakeStep()
    {
        if (BuildMines())
            CallArmy(gatheringPlace);
        if (time > enough && Strike(wave))
            return;
        var raiders = OwnFighters().OrderByDescending(static unit => unit.Read<Speed>().value).Take(mostRaiders).ToList();
        if (steps % 2 == 0 && FindAttacker() == null && FindPrey() is { } prey && raiders.Count == mostRaiders)
            SendOne(raiders[steps / 2 % mostRaiders], prey);
        else
            Hold(gatheringPlace);
    }

    /// <summary>Buildings are known to everybody; whether somebody guards them is seen only there.</summary>
    float3? FindPrey()
    {
        var guards = SeenEnemies().ToList();
        float3? best = null;
        foreach (var building in units.allBuildings)
            if (
                building.Has<IsZoneObject>()
                && !UnitUtils.IsNeutralOrEmpty(in building)
                && UnitUtils.GetOwner(in building) != player
                && building.Read<UnitTypeComponent>().unitType is var type
                && (type == mine || type == yard)
                && guards.Count(guard => IsNear(in guard, building.GetPosition(), 25f)) < mostRaiders / 2
                && (best is not { } other || math.distancesq(building.GetPosition(), there) > math.distancesq(other, there))
            )
                best = building.GetPosition();
        return best;
    }
}
