using Hollin.Screens;
using Orrery.UI;

namespace Orrery.Console;

/// <summary>Hides the header of the current screen, for screenshots without numbers.</summary>
public sealed class ScreenHeaderDebug : ConsoleModule
{
    [ConsoleCommand("Hide screen header"), QuickLink("UI/Screen header/Hide")]
    public static void Hide() => Find()?.Hide();

    [ConsoleCommand("Show screen header"), QuickLink("UI/Screen header/Show")]
    public static void Show() => Find()?.Show();

    // The header of the screen below the console.
    static ScreenHeader? Find() =>
        ScreenStack
            .current.OpenScreens.LastOrDefault(static screen => screen is { TakesFocus: true, State: < PartState.Hiding } and not ConsoleScreen)
            ?.Find<ScreenHeader>();
}
