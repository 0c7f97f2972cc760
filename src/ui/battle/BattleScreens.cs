using Hollin;
using Hollin.Screens;

namespace Orrery.UI;

/// <summary>Opens the screens of a battle, and closes them with it.</summary>
public sealed class BattleScreens : IBattleScreens
{
    bool isShown;

    /// <summary>Before the first battle; again does no harm.</summary>
    public static void Register()
    {
        if (Battle.screens is BattleScreens)
            return;
        Battle.screens = new BattleScreens();
        Battle.onMessage += static (text, seconds) => ScreenStack.current.Show<PopupCaptionScreen>(screen => screen.OnParametersPass(new TextRef(text) { fallback = text }.ToString(), seconds));
        Battle.onMessagesHidden += static () => ScreenStack.current.Hide<PopupCaptionScreen>();
    }

    public void Show(Battle battle)
    {
        isShown = true;
        ScreenStack.current.Show<OverlayScreen>();
        if (battle.parameters.type != BattleType.Replay)
            ScreenStack.current.Show<HUDScreen>();
    }

    public void Hide()
    {
        if (!isShown)
            return;
        isShown = false;
        var stack = ScreenStack.current;
        stack.Hide<OverlayScreen>(immediately: true);
        stack.Hide<HUDScreen>(immediately: true);
        stack.Hide<PopupCaptionScreen>(immediately: true);
        stack.Hide<FinishMatchScreen>();
    }
}
