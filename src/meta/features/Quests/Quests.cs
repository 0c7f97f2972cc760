namespace Orrery.Meta;

/// <summary>All boards with rewards to collect, kept in sync with the server.</summary>
public sealed class Quests : IMetagameService
{
    readonly Refetch seasonFetch,
        dailyFetch;
    BattlePassTourConfigProto? nextSeasonConfig;

    public Quests()
    {
        seasonFetch = new Refetch(UpdateForNewSeason);
        dailyFetch = new Refetch(() => UpdateFromServerAsync(seasonChanged: false));
    }

    public TrophyRoad trophyRoad { get; } = new();
    public BattlePass battlePass { get; } = new();
    public Marathon marathon { get; } = new();
    public BountyBoard bountyBoard { get; } = new();
    public NewbiesBoard newbiesBoard { get; } = new();

    public async Task OnGameLoad()
    {
        nextSeasonConfig = null;
        // A late answer after the last unload may have filled the boards again.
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
        FetchNextSeason();
        // Each day has new tasks.
        dailyFetch.FetchIfDue(marathon.GetCurrentSeason()?.state.Value?.FinishUntil?.ToDateTime() <= Server.now).ForgetCall();
    }

    /// <summary>Fetches all boards when the battle pass changes season.</summary>
    void FetchNextSeason()
    {
        var now = Server.now;
        nextSeasonConfig ??= ServerConfigs.quests?.BattlePassTours.Where(tour => tour.StartDate.ToDateTime() >= now).MinBy(tour => tour.StartDate.ToDateTime());
        var changes = battlePass.GetCurrentSeason()?.endDate ?? nextSeasonConfig?.StartDate.ToDateTime();
        seasonFetch.FetchIfDue(changes <= now).ForgetCall();
    }

    /// <summary>Fetches all boards.</summary>
    /// <param name="seasonChanged">Recreates the seasons of all boards.</param>
    public async Task UpdateFromServerAsync(bool seasonChanged)
    {
        using var recorder = new BoardUpdateRecorder();
        // In parallel: the first answer would undo a call made between them.
        var calls = Server.calls.quests;
        var (currentCall, previousCall) = (
            calls.GetCurrentQuestsStateAsync(Server.Empty).ResponseAsync,
            calls.GetPreviousQuestsStateAsync(Server.Empty).ResponseAsync
        );
        await Task.WhenAll(currentCall, previousCall).IgnoreLateFailure();
        var (current, previous) = (
            (await currentCall).Quests.Select(recorder.WithUpdates).ToArray(),
            (await previousCall).Quests.Select(recorder.WithUpdates).ToArray()
        );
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

    /// <summary>Runs in the background. A failure is logged and changes nothing.</summary>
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

    /// <summary>Changes only the boards that were sent.</summary>
    public void OnQuestsUpdatedEvent(QuestsUpdated data)
    {
        foreach (var state in data.Quests.DistinctBy(state => state.Type))
        {
            switch (state.Type)
            {
                case QuestType.TrophyRoad:
                    trophyRoad.SetState(state);
                    // The rating has changed without a match in this client: it was closed during the match and restarted.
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
