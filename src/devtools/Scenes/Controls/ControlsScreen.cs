using Hollin;
using Hollin.Screens;
using Orrery.UI;

namespace Orrery.Console;

/// <summary>Shows all controls. They can also be used.</summary>
sealed partial class ControlsScreen : Screen
{
    static readonly TextRef hint = Text("Not enough tide-light: win a battle or open a shell.");

    float progress;

    void ShowPage(int page) => (samples.IsShown, posed.IsShown) = (page == 0, page == 1);

    void Advance()
    {
        progress = (progress + 0.1f) % 1.05f;
        bar.Value = progress;
        coins.Set(coins.Value + 1250);
    }

    static void ShowPopup() =>
        new PopupConfig
        {
            title = Text("Raise the Lampwright?"),
            text = Text("The next level costs <color=#FFC25E><icon=CircleMultiple> 12,480</color> and all of the card's shards. You cannot take it back."),
        }
            .Create()
            .WithButton(PopupButtonName.Cancel)
            .WithButton(PopupButtonName.Confirm, PopupButtonStyle.Action, closePopup: false, showLoader: true, blockOnClick: true)
            .Show();

    static void ShowHint() => PopupHintScreen.Show(hint);

    void PointAtBattle() => battle.Module<TutorialButtonTagComponentModule>()!.Activate();

    static TextRef Text(string text) => new("Controls.Sample") { fallback = text };
}
