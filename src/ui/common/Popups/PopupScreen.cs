using Hollin;
using Hollin.Screens;

namespace Orrery.UI;

/// <summary>A title, a text and buttons over everything else. Newer popups lie above older ones.</summary>
public sealed partial class PopupScreen : Screen
{
    PopupData data;
    Action? onClose;

    public static PopupScreen Show(PopupData data) => ScreenStack.current.Show<PopupScreen>(popup => popup.OnParametersPass(data));

    public void OnParametersPass(PopupData newData) => data = newData;

    /// <summary>The open popup with this text, whatever its values.</summary>
    public static PopupScreen? Find(TextRef text) =>
        ScreenStack.current.OpenScreens.OfType<PopupScreen>().FirstOrDefault(popup => popup.State < PartState.Hiding && popup.data.text.key == text.key);

    /// <summary>Shows other values if a popup with this text is already open.</summary>
    /// <returns>False if there is none.</returns>
    public static bool TryUpdate(TextRef text)
    {
        if (Find(text) is not { } popup)
            return false;
        popup.data = popup.data with { text = text };
        popup.text.Text = text;
        return true;
    }

    protected override void OnShowBegin()
    {
        buttonsList.SetItems(data.buttons.Length, PrepareButton);
        background.SetTitle(data.title, "Info");
        text.Text = data.text;
        onClose = data.onClose;
        SetAllowClose(data.closable);
    }

    // Runs before the action of the pressed button, which waits until the popup is gone.
    protected override void OnHideBegin()
    {
        onClose?.Invoke();
        onClose = null;
    }

    // Skips the close button, which comes first.
    protected override Control? FirstSelection => buttonsList.Count > 0 ? buttonsList[0] : null;

    protected override bool OnBack()
    {
        if (data.closable)
            Hide();
        return true;
    }

    void SetAllowClose(bool allow)
    {
        Module<BackgroundClosable>()?.SetInteractable(allow);
        background.ShowHideCloseButton(allow);
    }

    void PrepareButton(Button button, int index)
    {
        var parameters = data.buttons[index];
        button.Module<LoadingIndicatorModule>()?.ShowLoadingAnimation(false, immediately: true);
        button.IsInteractable = true;
        button.Style = parameters.style switch
        {
            // Only one stands out.
            PopupButtonStyle.Action when !Array.Exists(data.buttons, static other => other.style == PopupButtonStyle.Confirm) => ButtonStyle.Main,
            PopupButtonStyle.Error => ButtonStyle.Danger,
            PopupButtonStyle.Confirm => ButtonStyle.Confirm,
            _ => ButtonStyle.Plain,
        };
        button.Text = parameters.nameStr ?? new TextRef($"Popup.{parameters.name}") { fallback = parameters.name.ToString() };
        button.Pressed = () => OnButton(button, parameters);
    }

    void OnButton(Button button, in PopupButtonParameters parameters)
    {
        if (parameters.blockButtonOnClick)
            button.IsInteractable = false;
        if (parameters.closePopup)
            Hide(completed: parameters.action);
        else
            parameters.action?.Invoke();
        if (parameters.showLoader)
            button.Module<LoadingIndicatorModule>()?.ShowLoadingAnimation(true, immediately: false);
    }
}
