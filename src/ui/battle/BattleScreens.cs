using Hollin;
using Hollin.Screens;

namespace Orrery.UI;

/// <summary>Opens the screens of a battle, and closes them with it.</summary>
public sealed class BattleScreens : IBattleScreens
{
    LoaderScreen? loader;

    /// <summary>Before the first battle; again does no harm.</summary>
    public static void Register()
    {
        if (Battle.screens is BattleScreens)
            return;
        Battle.screens = new BattleScreens();
        Battle.onMessage += static (text, seconds) => ScreenStack.current.Show<PopupCaptionScreen>(screen => screen.OnParametersPass(new TextRef(text) { fallback = text }.ToString(), seconds));
        Battle.onMessagesHidden += static () => ScreenStack.current.Hide<PopupCaptionScreen>();
    }

    public async Task MakeRoom()
    {
        await HideAll();
        loader = ScreenStack.current.Show<LoaderScreen>(immediately: true);
    }

    public void Show(Battle battle)
    {
        loader?.Hide();
        loader = null;
        ScreenStack.current.Show<OverlayScreen>();
        if (battle.parameters.type != BattleType.Replay)
            ScreenStack.current.Show<HUDScreen>();
    }

    public Task Hide() => HideAll();

    static Task HideAll()
    {
        var gone = new TaskCompletionSource();
        ScreenStack.current.HideAll(completed: gone.SetResult);
        return gone.Task;
    }
}
