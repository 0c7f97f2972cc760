using Hollin;

namespace Orrery.UI;

/// <summary>On the home screen Escape leads out of the game. That screen calls it when the player wants to go back.</summary>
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
