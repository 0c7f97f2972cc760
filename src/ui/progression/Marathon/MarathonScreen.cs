using Hollin.Screens;
using Orrery.Meta;
using R3;

namespace Orrery.UI;

/// <summary>A walk along the beach: a day for each finished round of tasks, and a large reward at its end.</summary>
public sealed class MarathonScreen : Screen
{
    readonly MarathonComponent marathonComponent = new();
    readonly DailyTasksComponent tasksComponent = new();
    readonly DailyChallengeInfoComponent infoComponent = new();
    readonly Part content;
    readonly Label noSeasonMessage;
    readonly SerialDisposable stateSubscription = new();

    public MarathonScreen()
    {
        CoversAll = true;
        Children =
        [
            new BackdropView(BackdropKind.Beach),
            content = new Column
            {
                Width = Length.Fill,
                Height = Length.Fill,
                Padding = new Edges(0, 90, 0, Theme.Margin),
                Gap = 20,
                Children = [marathonComponent, tasksComponent],
            },
            new ScreenHeader(new HeaderConfig { showTitle = true, titleText = Texts.MarathonTitle }, infoComponent) { Margin = Theme.Margin },
            noSeasonMessage = new Label(Texts.MarathonNone, Theme.Title) { Anchor = Place.Center, IsHiddenByDefault = true },
        ];
    }

    protected override void OnShowBegin()
    {
        var marathon = Metagame.quests.marathon;
        OwnWhileShown(marathon.seasonAvailable.Subscribe(_ => Follow(marathon.GetCurrentSeason())));
    }

    protected override void OnHideBegin() => stateSubscription.Disposable = null;

    void Follow(MarathonSeason? season)
    {
        stateSubscription.Disposable = null;
        noSeasonMessage.IsShown = season == null;
        content.IsShown = infoComponent.IsShown = season != null;
        if (season == null)
            return;
        infoComponent.SetData(season);
        stateSubscription.Disposable = season.state.Subscribe(_ =>
        {
            marathonComponent.SetData(season);
            tasksComponent.SetData(season);
        });
    }
}
