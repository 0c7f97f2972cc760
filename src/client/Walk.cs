using Hollin;
using Hollin.Screens;
using Orrery.UI;

namespace Client;

/// <summary>
/// Goes through the game's screens without a player: presses one button after the other, each as soon as a pointer would meet it,
/// and ends on the screen that it was sent to. It waits for what it sees, never for a time.
/// </summary>
/// <param name="presses">What the buttons say.</param>
/// <param name="goal">Name of the screen's kind, such as MainScreen; null goes on for ever.</param>
sealed class Walk(ScreenStack stack, IReadOnlyList<string> presses, string? goal)
{
    // So long even on a machine without a graphics card that has other things to do.
    const double mostSeconds = 180;

    readonly long start = System.Diagnostics.Stopwatch.GetTimestamp();
    int pressed;

    /// <summary>It has arrived, or will not any more.</summary>
    public bool IsOver { get; private set; }

    /// <summary>Call it once a frame.</summary>
    public void GoOn()
    {
        if (pressed < presses.Count)
        {
            if (FindButton(presses[pressed]) is not { } button)
            {
                GiveUpInTime($"a button \"{presses[pressed]}\"");
                return;
            }
            pressed++;
            button.Press();
        }
        else if (goal != null && stack.Focused is { State: PartState.Shown } screen && screen.Name == goal && stack.Find<LoaderScreen>() == null)
        {
            Log.Info($"{goal} is there.");
            IsOver = true;
        }
        else if (goal != null)
        {
            GiveUpInTime(goal);
        }
    }

    // Tabs and choices bear their words inside.
    Pressable? FindButton(string text) =>
        stack.Focused is { State: PartState.Shown } screen
            ? screen.Find<Button>(button => button.Text.ToString() == text && CanMeet(button))
                ?? screen.Find<Pressable>(part => part.Find<Label>(label => label.Shown == text) != null && CanMeet(part))
            : null;

    bool CanMeet(Pressable part) => part.IsUsable && stack.PartAt(part.ScreenBounds.center)?.IsIn(part) == true;

    void GiveUpInTime(string awaited)
    {
        if (System.Diagnostics.Stopwatch.GetElapsedTime(start).TotalSeconds < mostSeconds)
            return;
        Log.Error(
            $"There was no sign of {awaited} within {mostSeconds} seconds. Open: {string.Join(", ", stack.OpenScreens.Select(static screen => screen.Name))}."
        );
        IsOver = true;
    }
}
