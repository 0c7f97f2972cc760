using Hollin;
using Hollin.Screens;
using Orrery.Meta;

namespace Orrery.UI;

/// <summary>The division's players, sorted by rank.</summary>
sealed class LeaderboardTableComponent : Part
{
    const float rowHeight = 104;

    readonly EndlessList<LeaderboardPlayerInfoComponent> leaderboardScroll = new(static () => new LeaderboardPlayerInfoComponent())
    {
        RowGap = 8,
        Padding = 20,
    };
    readonly EmptyListNote nobodyElse = new();

    public LeaderboardTableComponent()
    {
        (Width, Height, Background) = (Length.Fill, Length.Fill, Theme.Panel);
        Children = [leaderboardScroll, nobodyElse];
    }

    public void Redraw(LeaderboardWindowState state)
    {
        var page = state.leaderboardResponse;
        leaderboardScroll.SetItems(page.Rows.Count, rowHeight, (item, index) => item.Redraw(page.Season, page.Tour, page.Division, page.Rows[index]));
        leaderboardScroll.MoveTo(float2.zero);
        nobodyElse.SetInfo(WhyNobodyElse(state));
    }

    // On their own server, players are often alone: bots aren't ranked.
    static TextRef? WhyNobodyElse(LeaderboardWindowState state)
    {
        int count = state.leaderboardResponse.Rows.Count,
            threshold = ProfileConfig.instance.ratingToUnlockRankedMode;
        if (count > 0)
            return count == 1 && state.myRow != null ? Texts.LeaderboardAlone : null;
        if (!state.isOwnDivision && state.leaderboardTourInfo.Division > 0)
            return Texts.LeaderboardEmptyOther;
        return Metagame.profile.data.Value?.Base.Rating < threshold ? Texts.LeaderboardEmptyClosed.With(threshold) : Texts.LeaderboardEmpty;
    }
}
