using Loam.ECS;
using Orrery.Gameplay.Features.Gameplay.Core.Units.Components;
using Orrery.Gameplay.Features.Gameplay.Mechanics.PlayerMana.Components;

namespace Orrery.UI;

/// <summary>What a card with certain perks costs and brings in battle.</summary>
static class CardValues
{
    /// <summary>Seconds that a building rests after it has called the unit.</summary>
    public static float GetCooldown(DataConfig header, in StackArray10<int> perks, int tier) => header.Read<CardCooldown>().value;

    public static int GetManaCost(DataConfig header, in StackArray10<int> perks) => header.Read<ManaCost>().cost;

    /// <summary>How many of them there may be at a time.</summary>
    public static int GetCardCount(DataConfig header, in StackArray10<int> perks) => header.Read<CardCount>().value;
}
