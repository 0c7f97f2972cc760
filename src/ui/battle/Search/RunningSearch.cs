using Hollin;
using Loam.Taptic;

namespace Orrery.UI;

/// <summary>The search for a match as the screen that waits for it sees it: still going on or over, and how it sounds.</summary>
sealed class RunningSearch(CancellationTokenSource? matchmakingCancellation)
{
    static readonly SoundRef matchmakingScreenTheme = new("music-search"),
        successfulMatchmakingSound = new("match-found");

    PlayingSound? theme;
    bool isSuccessfulMatchmakingSoundPlayed;

    /// <summary>False also when there is nothing to look for.</summary>
    public bool isRunning => matchmakingCancellation is { IsCancellationRequested: false };

    public void PlayTheme() => theme ??= matchmakingScreenTheme.Play();

    public void StopTheme()
    {
        theme?.Stop();
        theme = null;
    }

    /// <summary>Once; a search that has failed ends in silence.</summary>
    public void TellFound()
    {
        StopTheme();
        if (isSuccessfulMatchmakingSoundPlayed)
            return;
        isSuccessfulMatchmakingSoundPlayed = true;
        successfulMatchmakingSound.Play();
        Taptic.Play(TapticType.Heavy);
    }

    public void CancelMatchmaking()
    {
        try
        {
            matchmakingCancellation?.Cancel();
        }
        catch (ObjectDisposedException)
        {
            // The battle has given up by itself a moment ago.
        }
    }
}
