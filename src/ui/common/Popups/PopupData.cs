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

/// <param name="nameStr">Replaces the usual caption.</param>
/// <param name="closePopup">The button closes the popup, and its action runs afterwards.</param>
/// <param name="showLoader">The button gets a spinner after a press.</param>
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

/// <summary>A popup's content.</summary>
/// <param name="closable">Adds a close button, and a press outside closes the popup too.</param>
/// <param name="onClose">Called when the popup starts to close, for any reason.</param>
public readonly record struct PopupData(bool closable, TextRef? title, TextRef text, PopupButtonParameters[] buttons, Action? onClose);
