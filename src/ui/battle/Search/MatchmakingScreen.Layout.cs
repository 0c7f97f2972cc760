using Hollin;
using Hollin.Screens;

namespace Orrery.UI;

partial class MatchmakingScreen
{
    static readonly Look foot = new(
        static (p, area) =>
        {
            p.Fill(area, Color.Hex("06131D").WithAlpha(0.25f));
            var lower = new Rect(0, area.height * 0.5f, area.width, area.height * 0.5f);
            p.Fill(lower, Brush.Down(lower, Color.Hex("06131D").WithAlpha(0), Color.Hex("06131D").WithAlpha(0.9f)));
        }
    );

    public MatchmakingScreen()
    {
        CoversAll = true;
        Children =
        [
            backgroundComponent = new MatchmakingBackgroundComponent(),
            new Part
            {
                Width = Length.Fill,
                Height = Length.Fill,
                Background = foot,
            },
            new Column
            {
                Anchor = Place.Bottom,
                Margin = Theme.Margin,
                Gap = 34,
                Align = Place.Top,
                Children =
                [
                    arcadeFlagComponent = new Icon("DiceMultiple", 74, Theme.Tide) { IsHiddenByDefault = true },
                    timer = new TimerComponent { IsHiddenByDefault = true },
                    new HintLabel(),
                    new Spinner(56),
                    backButton = new Button(Texts.PopupCancel)
                    {
                        IsHiddenByDefault = true,
                        Width = 280,
                        Pressed = () => search.CancelMatchmaking(),
                    },
                ],
            },
        ];
    }
}
