using Cindermoor.Interop;
using Hollin;
using Hollin.Screens;
using Orrery.Gameplay;
using Orrery.Meta;

namespace Orrery.UI;

/// <summary>Opens the screens of a battle, and closes them with it.</summary>
public sealed class BattleScreens : IBattleScreens
{
    LoaderScreen? loader;
    Screen? waiting;

    /// <summary>Before the first battle; again does no harm.</summary>
    public static void Register()
    {
        if (Battle.screens is BattleScreens)
            return;
        Battle.screens = new BattleScreens();
        Battle.onMessage += ShowMessage;
        Battle.onMessagesHidden += HideMessages;
        Battle.onScreensUnlocked += static () => ScreenStack.current.CancelLocks();
        Battle.onTutorialComplete += CompleteTutorial;
        Battle.onLateVerdict += TellVerdict;
    }

    static void TellVerdict(BattleFinishMatchResponse verdict)
    {
        var own = verdict.Results.FirstOrDefault(static result => result.Id == Metagame.profile.data.Value?.Base.Id);
        var text = own?.Result switch
        {
            FinishMatchResult.Win => Texts.ResultLateVictory,
            FinishMatchResult.Defeat => Texts.ResultLateDefeat,
            FinishMatchResult.Draw => Texts.ResultLateDraw,
            _ => Texts.ResultLateVoid,
        };
        PopupHintScreen.Show(text, FormattableString.Invariant($"{own?.RatingDelta ?? 0:+#;-#;0}"));
    }

    public async Task MakeRoom()
    {
        await HideAll();
        loader = ScreenStack.current.Show<LoaderScreen>(immediately: true);
    }

    public async Task<object?> ShowSearch(Battle battle, CancellationTokenSource search, MatchmakeResponse? known)
    {
        var (config, mode) = (BattleConfig.instance, battle.parameters.gameMode);
        bool isMatch = battle.parameters.type == BattleType.Matchmaking;
        string kind = isMatch ? config.preBattleScreen : config.matchmakingScreen;
        if (!ScreenStack.current.Knows(kind))
            return null;
        var screen = ScreenStack.current.Open(
            kind,
            opened =>
            {
                (opened as IPreBattleScreen)?.OnParametersPass(search, mode, known);
                (opened as IBattleMatchmakingScreen)?.OnParametersPass(search, mode);
            }
        );
        await Engine.current.frame.WaitUntil(() => screen!.State >= PartState.Shown);
        HideLoader();
        waiting = isMatch ? null : screen;
        return screen;
    }

    public void Show(Battle battle)
    {
        HideLoader();
        // The one before matches stays for its countdown, and hides itself.
        waiting?.Hide();
        waiting = null;
        ScreenStack.current.Show<OverlayScreen>();
        if (battle.parameters.type == BattleType.Replay)
            ScreenStack.current.Show<Replay.ReplayScreen>();
        else
            ScreenStack.current.Show<HUDScreen>();
    }

    public Task Hide() => HideAll();

    static void CompleteTutorial()
    {
        // Maps can be tried without an account.
        if (Metagame.profile.data.Value != null)
            Metagame.profile.SetTutorialMapsCompleted(true);
    }

    void HideLoader()
    {
        loader?.Hide();
        loader = null;
    }

    static Task HideAll()
    {
        var gone = new TaskCompletionSource();
        // A hint may say why, and goes by itself.
        ScreenStack.current.HideAll(completed: gone.SetResult, except: static screen => screen is PopupHintScreen);
        return gone.Task;
    }

    // The game may be closing. And what a map has to say after the end would lie over the result.
    static void ShowMessage(string text, float seconds)
    {
        if (ScreenStack.isRunning && ScreenStack.current.Find<FinishMatchScreen>() == null)
            ScreenStack.current.Show<PopupCaptionScreen>(screen => screen.OnParametersPass(new TextRef(text) { fallback = text }.ToString(), seconds));
    }

    static void HideMessages()
    {
        if (ScreenStack.isRunning)
            ScreenStack.current.Hide<PopupCaptionScreen>();
    }
}
