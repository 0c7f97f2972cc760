using Cindermoor.Interop;

namespace Orrery.Gameplay;

/// <summary>
/// The data about the local player and the rules of the metagame that a battle needs. The metagame implements this. Until a profile is loaded, <see
/// cref="LocalBattleAccount"/> provides authored data.
/// </summary>
public interface IBattleAccount
{
    UserProfile.Types.Base profile { get; }

    /// <summary>The current deck as a match would send it.</summary>
    IReadOnlyList<MatchPlayerUnit> deck { get; }

    /// <summary>Whether the table of units contains the id as this kind, unit or building.</summary>
    bool IsType(int unitId, Cindermoor.Interop.UnitType kind);

    /// <summary>Returns the row of the deck that contains the unit's card, starting at 1.</summary>
    int GetTier(int unitId) => 1;

    /// <summary>Returns the limits of a leaderboard division, or null if there is no current tour.</summary>
    DivisionLimits? GetDivisionLimits(int division);

    /// <summary>Returns how many perks a card of this rarity can have.</summary>
    int GetPerksMaxCount(Rarity rarity);

    /// <summary>Returns the highest level of a card with this rarity.</summary>
    int GetMaxLevel(Rarity rarity);

    int avatarCount { get; }
}

public readonly record struct DivisionLimits(int maxUnitLevel, Rarity maxUnitRarity, int buildingsLevel);
