using Hollin.Screens;
using Orrery.Meta;
using R3;

namespace Orrery.UI;

/// <summary>All divisions of the current tour.</summary>
public sealed class DivisionsScreen : Screen
{
    readonly ListPart<DivisionListItemComponent> divisionsListComponent = new(static () => new DivisionListItemComponent(742) { Height = Length.Fill })
    {
        Arrangement = Arrangement.Row,
        Gap = 42,
        Anchor = Place.Center,
    };
    readonly WaitingView waiting;

    public DivisionsScreen()
    {
        CoversAll = true;
        Children =
        [
            new BackdropView(),
            waiting = new WaitingView(
                new ScrollView(divisionsListComponent, ScrollAxes.Horizontal) { Padding = new Edges(Theme.Margin, 150, Theme.Margin, Theme.Margin) }
            ),
            new ScreenHeader(
                new HeaderConfig
                {
                    showTitle = true,
                    titleText = Texts.DivisionTitle,
                    showEssence = true,
                },
                new ScreenHeaderLeaderboard()
            )
            {
                Margin = Theme.Margin,
            },
        ];
    }

    protected override void OnShowBegin() => OwnWhileShown(Metagame.leaderboards.leaderboardStatus.Subscribe(_ => Redraw()));

    void Redraw()
    {
        var leaderboards = Metagame.leaderboards;
        if (leaderboards.GetActiveTour() is not { } tour)
        {
            waiting.ShowNothing(Texts.ThereIsNoActiveTour);
            return;
        }
        divisionsListComponent.SetItems(
            leaderboards.GetDivisionsConfig(tour.Season, tour.Tour),
            (card, config) => card.Redraw(config, Texts.DivisionView, () => HideDivisionsPageAndShowLb(config.Division), HideDivisionsPageAndShowLb)
        );
        waiting.ShowContent();
    }

    void HideDivisionsPageAndShowLb(int division)
    {
        LeaderboardScreen.Show(division);
        Hide();
    }
}
