namespace Cindermoor.Interop;

/// <summary>What a division asks of its players' fighters. Weaker ones are locked: they fight, but don't earn.</summary>
public static class DivisionRules
{
    public static bool IsLocked(Card card, LeaderboardDivisionConfigProto division) =>
        card.Level < division.MinUnitLevel || card.Rarity < division.MinUnitRarity;
}
