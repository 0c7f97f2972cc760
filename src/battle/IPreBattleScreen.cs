using Cindermoor.Interop;

namespace Orrery;

/// <summary>
/// The screen before a match: the search, both players, the choice of an elixir and the countdown. The battle opens the
/// class that <see cref="BattleConfig.preBattleScreen"/> names; the screen hides itself when its countdown is over.
/// </summary>
public interface IPreBattleScreen
{
    /// <summary>Called before the screen is shown.</summary>
    /// <param name="matchmakingCancellation">Ends the search. The battle cancels it too, when the search is over.</param>
    /// <param name="matchmakeResponse">Only when the match is known already, as in private battles.</param>
    void OnParametersPass(CancellationTokenSource matchmakingCancellation, GameMode gameMode, MatchmakeResponse? matchmakeResponse);

    /// <summary>Called when the match is found, and its world has loaded.</summary>
    void SetMatchData(MatchmakeResponse matchmakeResponse, World world);

    /// <summary>Called when all players are there. At the end of this routine the screen calls <see cref="Battle.NotifyBattlePreparationsFinished"/>.</summary>
    void StartPrebattleRoutine();

    /// <summary>
    /// Called when the other player has left before the match began, or when a spectator's client hasn't heard from all players in time. The battle ends.
    /// </summary>
    void TellEnemyLeft();
}

/// <summary>The screen before all other battles. The battle opens and hides the class that <see cref="BattleConfig.matchmakingScreen"/> names.</summary>
public interface IBattleMatchmakingScreen
{
    /// <summary>Called before the screen is shown.</summary>
    /// <param name="matchmakingCancellation">Ends the search. The battle cancels it too, when the search is over.</param>
    void OnParametersPass(CancellationTokenSource matchmakingCancellation, GameMode gameMode);
}
