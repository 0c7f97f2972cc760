namespace Orrery.Meta;

/// <summary>Tasks for each day; who finishes them gets the day's reward.</summary>
public sealed class Marathon : SeasonBoard<MarathonSeason>
{
    /// <summary>Counts for today's tasks what the server has counted already and doesn't tell.</summary>
    public void OnCardUpgrade(Card card)
    {
        if (GetCurrentSeason() is not { state.Value: not null } season)
            return;
        bool hasChanged = false,
            hasFinished = false;
        foreach (var task in season.tasks)
        {
            if (task.Completed || ConditionOf(task) != MarathonTaskCondition.UpgradeCard)
                continue;
            hasChanged = true;
            task.Quantity++;
            if (task.Quantity < task.QuantityMax)
                continue;
            task.Completed = hasFinished = true;
        }
        // The day is done: the server knows what that opens.
        if (hasFinished && season.tasks.All(task => task.Completed))
            Metagame.quests.UpdateFromServer(seasonChanged: false);
        else if (hasChanged)
            season.state.Republish();
    }

    protected override IEnumerable<MarathonSeason> CreateSeasons() => (ServerConfigs.quests?.MarathonSeasons ?? []).Select(MarathonSeason.Create);

    protected override bool IsOf(MarathonSeason season, QuestState state) => season.id == state.Season;

    static MarathonTaskCondition? ConditionOf(QuestTask task) =>
        ServerConfigs.quests?.MarathonTasks.FirstOrDefault(row => row.Id == task.ConfigTaskId)?.Condition;
}
