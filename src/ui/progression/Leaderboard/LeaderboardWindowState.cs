using Cindermoor.Interop;

namespace Orrery.UI;

/// <summary>What the leaderboard shows: one page of one division.</summary>
/// <param name="leaderboardTourInfo">The running tour, with the player's own division.</param>
/// <param name="myRow">The player's own; none in other divisions, and before his first score.</param>
/// <param name="selectedDivision">The division that is shown.</param>
public sealed record LeaderboardWindowState(
    LeaderboardTourInfo leaderboardTourInfo,
    LeaderboardResponse leaderboardResponse,
    RowInLeaderboard? myRow,
    int selectedDivision
)
{
    public bool isOwnDivision => leaderboardTourInfo.Division == selectedDivision;
}
