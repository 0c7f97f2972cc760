using Hollin;
using Hollin.Look;

namespace Orrery.UI;

/// <summary>
/// One kind of popup, authored under <c>content/popups/</c>. Whoever opens it adds the buttons:
/// <c>config.Create().WithButton(PopupButtonName.Retry, PopupButtonStyle.Action, action: Reload).Show();</c>
/// </summary>
public sealed class PopupConfig : ConfigAsset
{
    /// <summary>The player can leave it without pressing one of its buttons.</summary>
    public bool closable = true;

    /// <summary>Without one the popup is called "Info".</summary>
    public TextRef? title;

    public required TextRef text;

    /// <summary>Makes popups known to the files.</summary>
    public static void Register(Assets assets) => assets.types.AddFolder<PopupConfig>("popups");

    public Popup Create() => new(this);

    /// <summary>The popup of this name under <c>content/popups/</c>, ready for its buttons.</summary>
    public static Popup Named(string name) => Engine.current.assets.LoadForGood<PopupConfig>($"popups/{name}").Create();

    /// <summary>Collects buttons until <see cref="Show"/>. Use it once.</summary>
    public readonly struct Popup
    {
        readonly PopupConfig config;
        readonly List<PopupButtonParameters> buttons;
        readonly Action? onPopupClosed;

        internal Popup(PopupConfig config, List<PopupButtonParameters>? buttons = null, Action? onPopupClosed = null)
            => (this.config, this.buttons, this.onPopupClosed) = (config, buttons ?? [], onPopupClosed);

        public Popup WithButton(
            PopupButtonName name, PopupButtonStyle style = PopupButtonStyle.Default, bool closePopup = true, Action? action = null,
            bool showLoader = false, bool blockOnClick = false, TextRef? nameStr = null)
        {
            buttons.Add(new PopupButtonParameters(style, nameStr, name, closePopup, action, showLoader, blockOnClick));
            return this;
        }

        public Popup OnClose(Action? onCloseAction) => new(config, buttons, onCloseAction);

        /// <summary>Opens the popup over what is there. Without a button it gets "Ok".</summary>
        public void Show()
        {
            if (buttons.Count == 0)
                WithButton(PopupButtonName.Ok);
            PopupScreen.Show(new PopupData(config.closable, config.title, config.text, [.. buttons], onPopupClosed));
        }
    }
}
