using Hollin;
using Hollin.Screens;

namespace Orrery.UI;

/// <summary>
/// The server is silent. A battle goes on with a sign in the corner; elsewhere nothing can be done until it answers again,
/// which also closes this.
/// </summary>
public sealed class NoConnectionScreen : Screen, IEachFrame
{
    readonly Part fullScreenOverlay,
        cornerOverlay;

    public NoConnectionScreen()
    {
        // What opens later lies over it: who has waited long enough may leave the game.
        (Level, TakesFocus) = (ScreenLevel.Popup, false);
        LetsPointerThrough = true;
        Children =
        [
            fullScreenOverlay = new Part
            {
                Width = Length.Fill,
                Height = Length.Fill,
                Background = Theme.Veil,
                TakesPointer = true,
                IsHiddenByDefault = true,
                Children =
                [
                    new Column
                    {
                        Anchor = Place.Center,
                        Align = Place.Top,
                        Width = 860,
                        Gap = 26,
                        Padding = new Edges(55, 45),
                        Background = Theme.Panel,
                        Children =
                        [
                            new Icon("WifiOff", 84, Theme.Warning),
                            new Label(new TextRef("NoConnection.Text"), Theme.Heading)
                            {
                                Width = Length.Fill,
                                Align = Place.Center,
                                IsBalanced = true,
                            },
                            new Spinner(),
                        ],
                    },
                ],
            },
            cornerOverlay = new Row
            {
                Anchor = Place.TopRight,
                Margin = new Edges(0, 150, Theme.Margin, 0),
                Padding = new Edges(22, 14),
                Gap = 14,
                Background = Theme.Pill,
                IsHiddenByDefault = true,
                Children = [new Icon("WifiOff", 34, Theme.Warning), new Label(new TextRef("NoConnection.Text"), Theme.Strong)],
            },
        ];
    }

    protected override void OnShowBegin() => OnFrame(0);

    // It stays when the battle is over, or the main screen would look healthy.
    public void OnFrame(float seconds)
    {
        bool isInBattle = RootScreen.IsFighting;
        // A result says itself what the silence means for it, and so does a match between people.
        bool isTold = ScreenStack.current.Find<FinishMatchScreen>() != null || LineComponent.isOwnLineGone;
        (cornerOverlay.IsShown, fullScreenOverlay.IsShown) = (isInBattle && !isTold, !isInBattle);
    }
}
