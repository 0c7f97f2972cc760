namespace Cindermoor.Interop;

/// <summary>The least level and rarity of fighters in a division. Weaker ones are locked: they fight, but don't earn.</summary>
public static class DivisionRules
{
    public static bool IsLocked(Card card, LeaderboardDivisionConfigProto division) =>
        card.Level < division.MinUnitLevel || card.Rarity < division.MinUnitRarity;
}
