using Hollin;
using Orrery.UI;

namespace Orrery.Workshop;

/// <summary>Work is only lost when its maker has agreed.</summary>
static class Loss
{
    public static void Ask(TextRef question, TextRef text, Action agreed) =>
        PopupScreen.Show(
            new PopupData(
                closable: true,
                question,
                text,
                [ButtonOf(PopupButtonStyle.Default, PopupButtonName.Cancel, null), ButtonOf(PopupButtonStyle.Error, PopupButtonName.Confirm, agreed)],
                onClose: null
            )
        );

    /// <summary>Something that he may want to mend.</summary>
    public static void Tell(TextRef title, string text) =>
        PopupScreen.Show(
            new PopupData(
                closable: true,
                title,
                new TextRef("") { fallback = text },
                [ButtonOf(PopupButtonStyle.Default, PopupButtonName.Ok, null)],
                onClose: null
            )
        );

    static PopupButtonParameters ButtonOf(PopupButtonStyle style, PopupButtonName name, Action? action) =>
        new(style, nameStr: null, name, closePopup: true, action, showLoader: false, blockButtonOnClick: true);
}
