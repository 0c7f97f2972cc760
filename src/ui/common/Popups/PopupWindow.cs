using Hollin.Screens;

namespace Orrery.UI;

/// <summary>A window with a title over a darkened screen. A press outside, Escape and its close button close it.</summary>
public abstract class PopupWindow : Screen
{
    protected readonly PopupBackgroundComponent background = new();

    /// <summary>The area below the title.</summary>
    protected readonly Column content = new()
    {
        Width = Length.Fill,
        Gap = 30,
        Align = Place.Top,
    };

    /// <param name="isBelowSeen">Keeps the screen below visible.</param>
    protected PopupWindow(float width, bool isBelowSeen = false)
    {
        Level = ScreenLevel.Popup;
        Button outside;
        Children =
        [
            new BackgroundBlurComponent { IsHiddenByDefault = isBelowSeen },
            outside = new OutsideButton { Background = Theme.Veil },
            new Column
            {
                Background = Theme.Panel,
                Padding = new Edges(55, 34, 55, 50),
                Gap = 30,
                Width = width,
                Anchor = Place.Center,
                Align = Place.Top,
                TakesPointer = true,
                Transition = Theme.PopupTransition,
                Children = [background, content],
            },
        ];
        AddModule(new BackgroundClosable(outside));
    }
}
