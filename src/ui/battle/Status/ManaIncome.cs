using Loam.ECS;
using Orrery.Gameplay;

namespace Orrery.UI;

/// <summary>What a player's buildings make in a second. Counted twice a second.</summary>
sealed class ManaIncome
{
    const float interval = 0.5f;

    float untilCount,
        known;

    public float Of(in Entity player, float seconds)
    {
        untilCount -= seconds;
        if (untilCount > 0f)
            return known;
        (untilCount, known) = (interval, 0f);
        foreach (var building in Worlds.currentWorld.GetFeature<UnitsFeature>()!.allBuildingsActive)
        {
            if (UnitUtils.GetOwner(in building) != player)
                continue;
            var steady = building.Read<ManaProduction>();
            var mine = building.Read<ManaPointProduction>();
            known +=
                (steady.time > 0f ? steady.value / ManaProductionFeature.GetProductionTime(in building) : 0f)
                + (mine.time > 0f && building.Read<PointResourceValue>().value > 0 ? mine.value / mine.time : 0f);
        }
        return known /= ElixirsFeature.GetManaProductionTimeMultiplier(in player);
    }
}
