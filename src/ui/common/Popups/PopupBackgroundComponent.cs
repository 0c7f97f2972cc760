using Hollin;
using Hollin.Screens;

namespace Orrery.UI;

/// <summary>The top of a popup: its title and the close button.</summary>
public sealed class PopupBackgroundComponent : Part, IHasBackButton
{
    readonly Label title = new(style: Theme.Title)
    {
        Anchor = Place.Center,
        Align = Place.Center,
        MaxLines = 1,
        SmallestScale = 0.6f,
    };
    readonly Button closeButton;
    bool showCloseButton = true;

    public PopupBackgroundComponent()
    {
        (Width, MinHeight, Padding) = (Length.Fill, 70, new Edges(80, 0));
        Children =
        [
            title,
            closeButton = new Button(icon: "CloseThick")
            {
                IsFloating = true,
                Anchor = Place.Right,
                Modules = [new AudioButtonComponentModule(InterfaceSounds.back)],
            },
        ];
        closeButton.Pressed = GoBack;
    }

    public void GoBack()
    {
        if (showCloseButton)
            Screen?.Hide();
    }

    public void ShowHideCloseButton(bool show)
    {
        showCloseButton = show;
        closeButton.IsShown = show;
    }

    /// <param name="fallback">Shown when there is no title.</param>
    public void SetTitle(TextRef? text, string fallback)
    {
        title.Text = text is { isEmpty: false } ? text : fallback;
        Activate(true);
    }

    public void Activate(bool isActive) => title.IsShown = isActive;

    protected override void OnShowBegin() => closeButton.IsShown = showCloseButton;

    protected override void OnReturnToPool() => showCloseButton = true;
}
