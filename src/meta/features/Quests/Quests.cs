namespace Orrery.Meta;

/// <summary>All boards on which the player collects rewards, kept as the server has them.</summary>
public sealed class Quests : IMetagameService
{
    readonly Refetch seasonWatch,
        dayWatch;
    BattlePassTourConfigProto? nextSeasonConfig;

    public Quests()
    {
        seasonWatch = new Refetch(UpdateForNewSeason);
        dayWatch = new Refetch(() => UpdateFromServerAsync(seasonChanged: false));
    }

    public TrophyRoad trophyRoad { get; } = new();
    public BattlePass battlePass { get; } = new();
    public Marathon marathon { get; } = new();
    public BountyBoard bountyBoard { get; } = new();
    public NewbiesBoard newbiesBoard { get; } = new();

    public async Task OnGameLoad()
    {
        nextSeasonConfig = null;
        // An answer that came after the last game's end has filled the boards again.
        ResetBoards();
        await UpdateFromServerAsync(seasonChanged: false);
        await trophyRoad.RefillTrophyPoolAsync();
        Metagame.rewards.onRewardsReceived += OnRewardsReceived;
        Metagame.inventory.onCardLevelUp += marathon.OnCardUpgrade;
        Server.events.questsUpdatedEvent += OnQuestsUpdatedEvent;
    }

    public Task OnGameUnload()
    {
        Metagame.rewards.onRewardsReceived -= OnRewardsReceived;
        Metagame.inventory.onCardLevelUp -= marathon.OnCardUpgrade;
        Server.events.questsUpdatedEvent -= OnQuestsUpdatedEvent;
        ResetBoards();
        return Task.CompletedTask;
    }

    public void Tick(long tick)
    {
        bountyBoard.UpdateTimers();
        WatchSeason();
        // Tomorrow has other tasks.
        dayWatch.Check(marathon.GetCurrentSeason()?.state.Value?.FinishUntil?.ToDateTime() <= Server.now).ForgetCall();
    }

    /// <summary>Waits for the battle pass's next season.</summary>
    void WatchSeason()
    {
        var now = Server.now;
        nextSeasonConfig ??= ServerConfigs.quests?.BattlePassTours.Where(tour => tour.StartDate.ToDateTime() >= now).MinBy(tour => tour.StartDate.ToDateTime());
        var changes = battlePass.GetCurrentSeason()?.endDate ?? nextSeasonConfig?.StartDate.ToDateTime();
        seasonWatch.Check(changes <= now).ForgetCall();
    }

    /// <summary>Fetches all boards.</summary>
    /// <param name="seasonChanged">Builds the seasons of all boards anew.</param>
    public async Task UpdateFromServerAsync(bool seasonChanged)
    {
        using var news = new BoardNews();
        // Side by side: a call that came between them would be undone by the first answer.
        var calls = Server.calls.quests;
        var (askCurrent, askPrevious) = (
            calls.GetCurrentQuestsStateAsync(Server.Empty).ResponseAsync,
            calls.GetPreviousQuestsStateAsync(Server.Empty).ResponseAsync
        );
        await Task.WhenAll(askCurrent, askPrevious).MayOutliveUs();
        var (current, previous) = ((await askCurrent).Quests.Select(news.Newest).ToArray(), (await askPrevious).Quests.Select(news.Newest).ToArray());
        QuestState? Current(QuestType type) => Array.Find(current, state => state.Type == type);
        IEnumerable<QuestState> Previous(QuestType type) => previous.Where(state => state.Type == type);

        trophyRoad.Initialize();
        trophyRoad.SetState(Current(QuestType.TrophyRoad));
        battlePass.Initialize(seasonChanged);
        battlePass.SetServerData(Current(QuestType.BattlePass), Previous(QuestType.BattlePass));
        marathon.Initialize(seasonChanged);
        marathon.SetServerData(Current(QuestType.Marathon), Previous(QuestType.Marathon));
        bountyBoard.Initialize(seasonChanged);
        bountyBoard.SetServerData(Current(QuestType.BountyBoard), Previous(QuestType.BountyBoard));
        newbiesBoard.Initialize();
        newbiesBoard.SetState(Current(QuestType.Novice));
    }

    /// <summary>In the background. A failure is logged, and the boards stay as they are.</summary>
    public void UpdateFromServer(bool seasonChanged) => UpdateFromServerAsync(seasonChanged).ForgetCall();

    public void OnRewardsReceived(IReadOnlyList<RewardProto> rewards)
    {
        foreach (var reward in rewards)
        {
            if (reward.PbpReward is not { } pass)
                continue;
            battlePass.GetSeason(pass.Season, pass.Tour)?.SetPremium(true);
            UpdateFromServer(seasonChanged: false);
        }
    }

    /// <summary>Boards that it doesn't hold are unchanged.</summary>
    public void OnQuestsUpdatedEvent(QuestsUpdated data)
    {
        foreach (var state in data.Quests.DistinctBy(state => state.Type))
        {
            switch (state.Type)
            {
                case QuestType.TrophyRoad:
                    trophyRoad.SetState(state);
                    // A match has ended without this client: the game was closed in its middle and started again.
                    if (Metagame.matchId <= 0 && state.Score != Metagame.profile.data.Value?.Base.Rating)
                        Metagame.profile.UpdateFromServer();
                    break;
                case QuestType.BattlePass:
                    battlePass.UpdateState(state);
                    break;
                case QuestType.Marathon:
                    marathon.UpdateState(state);
                    break;
                case QuestType.BountyBoard:
                    bountyBoard.UpdateState(state);
                    break;
                case QuestType.Novice:
                    newbiesBoard.SetState(state);
                    break;
            }
        }
    }

    void ResetBoards()
    {
        trophyRoad.ResetState();
        battlePass.ResetState();
        marathon.ResetState();
        bountyBoard.ResetState();
        newbiesBoard.ResetState();
    }

    async Task UpdateForNewSeason()
    {
        await UpdateFromServerAsync(seasonChanged: true);
        await trophyRoad.RefillTrophyPoolAsync();
    }
}
