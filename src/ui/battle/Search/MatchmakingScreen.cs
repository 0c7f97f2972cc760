using Cindermoor.Interop;
using Hollin;
using Hollin.Screens;
using Loam.ECS;
using Orrery.Gameplay;

namespace Orrery.UI;

/// <summary>Passes the time while a battle loads that needs no opponent from outside: a lesson, a practice, a replay.</summary>
public sealed partial class MatchmakingScreen : Screen, IBattleMatchmakingScreen, IEachFrame
{
    const float hintChangeTime = 6;

    static readonly TextRef[] hints = [.. Enumerable.Range(1, 20).Select(static i => new TextRef($"Search.Hint{i}"))];

    // The next battle's screen goes on from here.
    static int hintsIndex;

    readonly MatchmakingBackgroundComponent backgroundComponent;
    readonly Icon arcadeFlagComponent;
    readonly Label hintText;
    readonly Button backButton;
    readonly TimerComponent timer;
    TextRef[] hintsOrdered = [];
    float hintsChangeTimer;
    RunningSearch search = new(null);
    GameMode gameMode;

    public void OnParametersPass(CancellationTokenSource matchmakingCancellation, GameMode gameMode) =>
        (search, this.gameMode) = (new RunningSearch(matchmakingCancellation), gameMode);

    protected override void OnShowBegin()
    {
        backgroundComponent.SetData(gameMode);
        arcadeFlagComponent.IsShown = gameMode == GameMode.Arcade;
        backButton.IsShown = timer.IsShown = search.isRunning;
        if (search.isRunning)
        {
            timer.SetInfo(Engine.current.time.utcNow.UtcDateTime, gameMode);
            search.PlayTheme();
        }
        Net.Session.current.onConnectionLost += search.CancelMatchmaking;
        hintsOrdered = [.. hints.OrderBy(static _ => Engine.current.random.Range(0f, 1f))];
        ChangeHint();
    }

    protected override void OnHideBegin()
    {
        Net.Session.current.onConnectionLost -= search.CancelMatchmaking;
        search.StopTheme();
    }

    public void OnFrame(float seconds)
    {
        hintsChangeTimer += seconds;
        if (hintsChangeTimer >= hintChangeTime)
            ChangeHint();
        if (search.isRunning)
            return;
        backButton.IsShown = timer.IsShown = false;
        search.StopTheme();
        if (Worlds.current?.GetState<OrreryState>()?.matchingParameters != null)
            search.TellFound();
    }

    protected override bool OnBack()
    {
        search.CancelMatchmaking();
        return true;
    }

    void ChangeHint()
    {
        hintsChangeTimer = 0;
        hintsIndex = (hintsIndex + 1) % hintsOrdered.Length;
        hintText.Text = hintsOrdered[hintsIndex];
    }
}
