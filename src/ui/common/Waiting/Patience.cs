using Hollin;

namespace Orrery.UI;

/// <summary>For buttons that wait for the server.</summary>
public static class Patience
{
    /// <summary>
    /// Waits for the answer. When it doesn't come for <see cref="WaitingView.patience"/> seconds, the player is told and the
    /// wheel may go; whatever the call does in the end still counts.
    /// </summary>
    /// <param name="isLate">Takes the wheel away.</param>
    public static async Task OrHint(this Task call, TextRef hint, Action isLate)
    {
        var late = Engine.current.frame.Delay(WaitingView.patience, unscaled: true);
        if (await Task.WhenAny(call, late) == late && !call.IsCompleted)
        {
            isLate();
            PopupHintScreen.Show(hint);
        }
        await call;
    }
}
