using Cindermoor.Interop;

namespace Orrery.UI;

/// <summary>What the leaderboard shows: one page of one division.</summary>
/// <param name="leaderboardTourInfo">The current tour, with the player's division.</param>
/// <param name="myRow">The player's row; null in other divisions, and before the first score.</param>
/// <param name="selectedDivision">The division to show.</param>
public sealed record LeaderboardWindowState(
    LeaderboardTourInfo leaderboardTourInfo,
    LeaderboardResponse leaderboardResponse,
    RowInLeaderboard? myRow,
    int selectedDivision
)
{
    public bool isOwnDivision => leaderboardTourInfo.Division == selectedDivision;
}
