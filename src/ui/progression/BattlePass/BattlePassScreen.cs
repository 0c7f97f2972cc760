using Hollin.Screens;
using Orrery.Meta;
using R3;

namespace Orrery.UI;

/// <summary>The Tide Pass: a season's levels with their rewards, and the current tasks.</summary>
public sealed class BattlePassScreen : Screen
{
    readonly BattlePassComponent battlePass;
    readonly SerialDisposable seasonStateChangeSubscription = new();
    BattlePassSeason? battlePassSeason,
        observedSeason;
    bool previousPremiumState;

    public BattlePassScreen()
    {
        CoversAll = true;
        Children = [new BackdropView(), battlePass = new BattlePassComponent()];
    }

    /// <summary>The current season, or else a list of past ones.</summary>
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

    public void OnParametersPass(BattlePassSeason season) => battlePassSeason = season;

    protected override Task OnLoad(CancellationToken ended) =>
        RewardPictures.Load(
            ((battlePassSeason ?? Metagame.quests.battlePass.GetCurrentSeason())?.levels ?? []).SelectMany(static level =>
                new[] { level.freeQuestPointReward.reward, level.premiumQuestPointReward.reward }
            )
        );

    protected override void OnShowBegin()
    {
        // Screens opened by name get no season.
        var board = Metagame.quests.battlePass;
        if ((battlePassSeason ?? board.GetCurrentSeason()) is not { } season)
        {
            Hide(immediately: true);
            ScreenStack.current.Show<BattlePassSeasonsScreen>();
            return;
        }
        // When a season ends, all are recreated.
        OwnWhileShown(board.seasonAvailable.Subscribe(_ => Follow(board.GetSeason(season.id, season.tour) ?? season)));
    }

    // The player may have collected rewards of the marathon, whose button shows how many wait.
    protected override void OnFocusTook()
    {
        if (observedSeason is { } season)
            battlePass.UpdateInfo(season);
    }

    protected override void OnHideBegin() => seasonStateChangeSubscription.Disposable = null;

    void Follow(BattlePassSeason season)
    {
        if (season == observedSeason)
            return;
        observedSeason = season;
        previousPremiumState = season.premium;
        battlePass.SetInfo(season);
        seasonStateChangeSubscription.Disposable = season.state.Skip(1).Subscribe(_ => OnSeasonStateChange(season));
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
