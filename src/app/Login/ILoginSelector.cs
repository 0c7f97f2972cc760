namespace Orrery;

/// <summary>The screen on which a player chooses how to log in. <c>NetworkConfig.loginScreen</c> names its class.</summary>
public interface ILoginSelector
{
    /// <summary>
    /// Called before the screen shows. It logs in with the identity's own operations and completes the promise with a token
    /// that is not empty; when it gets none, it says so and stays. The session closes it.
    /// </summary>
    void SetData(Identity identity, TaskCompletionSource<LoginAuthToken> tokenPromise);

    /// <summary>The server has refused the last token: tell the player why he sees this screen again.</summary>
    void ShowRefused();

    /// <summary>Whoever runs the server has closed the account that was stored here: tell the player.</summary>
    void ShowClosed() { }

    /// <summary>Somebody has logged in with the same account elsewhere, which has ended the game here: tell the player.</summary>
    void ShowTakenOver() { }

    /// <summary>Called in place of <see cref="SetData"/>: another window on this machine plays with the same account.</summary>
    /// <param name="playHere">Ends the game there. The session closes this screen, also when the other window is gone.</param>
    void ShowOtherWindow(Action playHere) { }

    /// <summary>Called in place of <see cref="SetData"/>, or after it: the player is in a battle on another machine.</summary>
    /// <param name="playHere">Loses it. The session closes this screen, also when that battle is over.</param>
    void ShowOtherBattle(Action playHere) { }
}
