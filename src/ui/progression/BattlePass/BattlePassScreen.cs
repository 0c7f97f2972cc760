using Hollin.Screens;
using Orrery.Meta;
using R3;

namespace Orrery.UI;

/// <summary>The Tide Pass: a season's levels with their rewards, and the tasks of the running one.</summary>
public sealed class BattlePassScreen : Screen
{
    readonly BattlePassComponent battlePass;
    BattlePassSeason? battlePassSeason;
    bool previousPremiumState;

    public BattlePassScreen()
    {
        CoversAll = true;
        Children = [new BackdropView(), battlePass = new BattlePassComponent()];
    }

    /// <summary>The running season; between two seasons all that were.</summary>
    public static void Show()
    {
        if (Metagame.quests.battlePass.GetCurrentSeason() is { } current)
            Show(current);
        else
            ScreenStack.current.Show<BattlePassSeasonsScreen>();
    }

    public static void Show(BattlePassSeason? season)
    {
        if (season != null)
            ScreenStack.current.Show<BattlePassScreen>(screen => screen.OnParametersPass(season));
    }

    public void OnParametersPass(BattlePassSeason season) => (battlePassSeason, previousPremiumState) = (season, season.premium);

    protected override void OnShowBegin()
    {
        // Opened by its name it comes without a season.
        if ((battlePassSeason ??= Metagame.quests.battlePass.GetCurrentSeason()) is not { } season)
        {
            Hide(immediately: true);
            ScreenStack.current.Show<BattlePassSeasonsScreen>();
            return;
        }
        previousPremiumState = season.premium;
        battlePass.SetInfo(season);
        OwnWhileShown(season.state.Skip(1).Subscribe(_ => OnSeasonStateChange(season)));
    }

    void OnSeasonStateChange(BattlePassSeason season)
    {
        if (season.state.Value == null)
            return;
        if (season.premium == previousPremiumState)
        {
            battlePass.UpdateInfo(season);
            return;
        }
        previousPremiumState = season.premium;
        battlePass.SetInfo(season);
    }
}
