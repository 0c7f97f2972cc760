using Hollin.Screens;

namespace Orrery.UI;

partial class PopupScreen
{
    readonly PopupBackgroundComponent background;
    readonly Label text;
    readonly ListPart<Button> buttonsList;

    public PopupScreen()
    {
        (Level, AllowsSeveral) = (ScreenLevel.Popup, true);
        Button outside;
        Children =
        [
            new BackgroundBlurComponent(),
            outside = new OutsideButton { Background = Theme.Veil },
            new Column
            {
                Background = Theme.Panel,
                Padding = new Edges(45, 36),
                Gap = 30,
                Width = 960,
                Anchor = Place.Center,
                Align = Place.Top,
                TakesPointer = true,
                Transition = Theme.PopupTransition,
                Children =
                [
                    background = new PopupBackgroundComponent(),
                    text = new Label
                    {
                        Width = Length.Fill,
                        Align = Place.Center,
                        IsBalanced = true,
                    },
                    buttonsList = new ListPart<Button>(MakeButton)
                    {
                        Arrangement = Arrangement.Flow,
                        Gap = 20,
                        Width = Length.Fill,
                        Align = Place.Center,
                    },
                ],
            },
        ];
        AddModule(new BackgroundClosable(outside));
    }

    static Button MakeButton() => new() { MinWidth = 220, Modules = [new LoadingIndicatorModule()] };
}
