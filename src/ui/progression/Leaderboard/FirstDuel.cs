using Cindermoor.Interop;
using Hollin;
using Hollin.Screens;
using Orrery.Meta;

namespace Orrery.UI;

/// <summary>A tour's first ranked duel puts who has chosen nothing into the lowest division. Whose deck has outgrown that one is asked before.</summary>
static class FirstDuel
{
    /// <param name="fight">Begins the duel when he has chosen.</param>
    /// <returns>False when there is nothing to ask.</returns>
    public static bool AskForDivision(Action fight)
    {
        var leaderboards = Metagame.leaderboards;
        if (leaderboards.GetActiveTour() is not { Division: 0 } tour || leaderboards.FindBestDivision() is not { } best)
            return false;
        var lowest = leaderboards.GetDivisionsConfig(tour.Season, tour.Tour)[0];
        if (best == lowest)
            return false;
        string name = MetagameUtils.ToRomanNumeral(best.Division);
        PopupConfig
            .Named("first-duel", name, MetagameUtils.ToRomanNumeral(lowest.Division), lowest.MaxUnitLevel)
            .WithButton(PopupButtonName.Cancel, action: static () => ScreenStack.current.Show<DivisionsScreen>(), nameStr: Texts.PopupFirstDuelOthers)
            .WithButton(
                PopupButtonName.Continue,
                PopupButtonStyle.Confirm,
                action: () => Join(best, fight).Forget(),
                nameStr: Texts.PopupFirstDuelJoin.With(name)
            )
            .Show();
        return true;
    }

    static async Task Join(LeaderboardDivisionConfigProto division, Action fight)
    {
        try
        {
            await Metagame.leaderboards.JoinDivisionAsync(division.Division, default).OrHint();
        }
        catch (Exception e)
        {
            PopupHintScreen.ShowTrouble(e, "The division was not joined", Texts.DivisionNotJoined);
            return;
        }
        fight();
    }
}
