using Hollin;

namespace Orrery.UI;

/// <summary>How a popup's button looks.</summary>
public enum PopupButtonStyle : byte
{
    Default,
    Action,
    Error,
    Confirm,
}

/// <summary>What a popup's button says.</summary>
public enum PopupButtonName : byte
{
    Ok,
    Cancel,
    Continue,
    Retry,
    Update,
    Close,
    Confirm,
    Delete,
}

/// <param name="nameStr">Takes the place of the usual caption.</param>
/// <param name="closePopup">The button closes the popup, and its action runs when the popup is gone.</param>
/// <param name="showLoader">The button turns a wheel after the press.</param>
/// <param name="blockButtonOnClick">It can be pressed once.</param>
public readonly record struct PopupButtonParameters(
    PopupButtonStyle style,
    TextRef? nameStr,
    PopupButtonName name,
    bool closePopup,
    Action? action,
    bool showLoader,
    bool blockButtonOnClick
);

/// <summary>What one popup shows.</summary>
/// <param name="closable">There is a close button, and a press beside the popup closes it too.</param>
/// <param name="onClose">Runs when the popup begins to close, whatever closed it.</param>
public readonly record struct PopupData(bool closable, TextRef? title, TextRef text, PopupButtonParameters[] buttons, Action? onClose);
