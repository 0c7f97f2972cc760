using Hollin;

namespace Orrery.UI;

/// <summary>For calls that give or take something. They must not be given up half-way, however long they last.</summary>
public static class SlowAnswer
{
    /// <summary>The same work. When it lasts longer than <see cref="WaitingView.patience"/>, a hint tells the player.</summary>
    /// <param name="release">
    /// Lets the player go on meanwhile, by taking a wheel away. He is then asked to look at the card before he tries again;
    /// without it he only reads that the work goes on.
    /// </param>
    public static async Task<T> OrHint<T>(this Task<T> work, Action? release = null)
    {
        using var ended = new CancellationTokenSource();
        Hint(release, ended.Token).Forget();
        try
        {
            return await work;
        }
        finally
        {
            ended.Cancel();
        }
    }

    /// <inheritdoc cref="OrHint{T}"/>
    public static Task OrHint(this Task work, Action? release = null)
    {
        return Answered().OrHint(release);

        async Task<bool> Answered()
        {
            await work;
            return true;
        }
    }

    static async Task Hint(Action? release, CancellationToken ended)
    {
        await Engine.current.frame.Delay(WaitingView.patience, unscaled: true, ended);
        release?.Invoke();
        PopupHintScreen.Show(release == null ? Texts.CommonSlow : Texts.UnitNoAnswer);
    }
}
