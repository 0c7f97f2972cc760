using Hollin;

namespace Orrery.UI;

/// <summary>Quits the game. The main screen calls this when the player presses Escape there.</summary>
public static class WindowCloseController
{
    static readonly PopupConfig popupQuit = new() { title = Texts.PopupQuit, text = Texts.PopupQuitText };

    /// <summary>Asks first.</summary>
    public static void QuitApplication() =>
        popupQuit
            .Create()
            .WithButton(PopupButtonName.Close, PopupButtonStyle.Action, action: static () => Engine.current.Quit(), nameStr: Texts.PopupQuitYes)
            .Show();
}
