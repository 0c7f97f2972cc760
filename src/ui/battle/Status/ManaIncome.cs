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
        untilCount = interval;
        return known = ManaProductionFeature.GetIncome(in player);
    }
}
