using Hollin;
using Hollin.Screens;
using Orrery.Gameplay;

namespace Orrery.UI;

partial class OverlayScreen
{
    const float edge = 20f,
        gap = 12f;

    public OverlayScreen()
    {
        (Level, LetsPointerThrough, TakesFocus) = (ScreenLevel.Overlay, true, false);
        var clockFrame = HUDScreen.Frame();
        Children =
        [
            overlaysController = new OverlaysControllerComponent(),
            buildingSign = new BuildingSignComponent(),
            new AudioComponent(),
            new BattleMusicComponent(),
            new MaintenanceNews(),
            news = new Column
            {
                Anchor = Place.Top,
                Offset = new float2(0, edge),
                Align = Place.Top,
                Children =
                [
                    status = new Row
                    {
                        Background = Theme.Pill,
                        Padding = new Edges(14, 7),
                        Gap = 13,
                        Modules = [new TutorialPartComponentModule(UIHighlightTag.GameTime, clockFrame)],
                        Children =
                        [
                            dayNightComponent = new DayNightComponent(),
                            gameTime = new Label("0:00", Theme.Value with { Size = 34 })
                            {
                                MinWidth = 86,
                                Align = Place.Center,
                                IsHiddenByDefault = true,
                            },
                            clockFrame,
                        ],
                    },
                    new ConnectionComponent(),
                ],
            },
            startGameTimeout = new Label("", Theme.Display with { Size = 150, Outline = 14, OutlineColor = Theme.Ink, Color = Theme.Amber })
            {
                Anchor = new float2(0.5f, 0.4f),
                Pivot = Place.Center,
                IsHiddenByDefault = true,
                Transition = Theme.PopupTransition,
            },
            exitButtonComponent = new ExitButtonComponent { Anchor = Place.TopRight, Margin = new Edges(0, 20, 24, 0) },
        ];
    }
}
