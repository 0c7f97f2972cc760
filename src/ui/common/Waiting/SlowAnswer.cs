using Hollin;

namespace Orrery.UI;

/// <summary>For calls that give or take something. They must not be given up half-way, however long they last.</summary>
public static class SlowAnswer
{
    /// <summary>The same work. When it lasts long, a hint tells the player that it goes on.</summary>
    public static async Task<T> OrHint<T>(this Task<T> work)
    {
        using var ended = new CancellationTokenSource();
        Hint(ended.Token).Forget();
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
    public static Task OrHint(this Task work)
    {
        return Answered().OrHint();

        async Task<bool> Answered()
        {
            await work;
            return true;
        }
    }

    static async Task Hint(CancellationToken ended)
    {
        await Engine.current.frame.Delay(WaitingView.patience, unscaled: true, ended);
        PopupHintScreen.Show(Texts.CommonSlow);
    }
}
