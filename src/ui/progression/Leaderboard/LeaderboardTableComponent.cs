using Hollin;
using Hollin.Screens;

namespace Orrery.UI;

/// <summary>The division's players, from the first place on.</summary>
sealed class LeaderboardTableComponent : Part
{
    const float rowHeight = 104;

    readonly EndlessList<LeaderboardPlayerInfoComponent> leaderboardScroll = new(static () => new LeaderboardPlayerInfoComponent()) { RowGap = 8, Padding = 20 };
    readonly Label textNoParticipants = new(Texts.LeaderboardEmpty, Theme.Title) { Anchor = Place.Center, MaxWidth = 900, Align = Place.Top, IsBalanced = true, IsHiddenByDefault = true };

    public LeaderboardTableComponent()
    {
        (Width, Height, Background) = (Length.Fill, Length.Fill, Theme.Panel);
        Children = [leaderboardScroll, textNoParticipants];
    }

    public void Redraw(LeaderboardWindowState state)
    {
        var page = state.leaderboardResponse;
        leaderboardScroll.SetItems(page.Rows.Count, rowHeight, (item, index) => item.Redraw(page.Season, page.Tour, page.Division, page.Rows[index]));
        leaderboardScroll.MoveTo(float2.zero);
        textNoParticipants.IsShown = page.Rows.Count == 0;
    }
}
