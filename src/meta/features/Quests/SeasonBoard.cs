namespace Orrery.Meta;

/// <summary>A board with a row of seasons, of which one at most is current.</summary>
public abstract class SeasonBoard<TSeason>
    where TSeason : QuestSeason
{
    /// <summary>In the configuration's order. New objects after each load, so subscribe to them anew.</summary>
    public IReadOnlyList<TSeason> seasons { get; private set; } = [];

    /// <summary>A season is running. Published whenever the server has told of all seasons; the current one may be another then.</summary>
    public ObservableValue<bool> seasonAvailable { get; } = new();

    protected bool initialized { get; private set; }

    /// <param name="seasonChanged">Builds the seasons anew, also those that are there.</param>
    public void Initialize(bool seasonChanged)
    {
        if (seasonChanged)
            ForgetSeasons();
        Initialize();
    }

    public virtual void Initialize()
    {
        if (initialized)
            return;
        seasons = [.. CreateSeasons()];
        initialized = true;
    }

    /// <summary>All that the server knows.</summary>
    public virtual void SetServerData(QuestState? currentState, IEnumerable<QuestState> previousStates)
    {
        foreach (var state in previousStates)
            Find(state)?.SetState(state);
        if (currentState is null)
            CloseOthers(null);
        SetCurrentState(currentState);
        seasonAvailable.Value = GetCurrentSeason() is not null;
    }

    public void SetCurrentState(QuestState? state)
    {
        if (state is null || Find(state) is not { } season)
            return;
        CloseOthers(season);
        season.SetState(state, true);
    }

    /// <summary>The server has told something about one season.</summary>
    public void UpdateState(QuestState? state)
    {
        if (state is not null)
            Find(state)?.SetState(state);
    }

    public virtual TSeason? GetCurrentSeason() => seasons.FirstOrDefault(season => season.isCurrentSeason);

    public virtual void ResetState() => ForgetSeasons();

    protected abstract IEnumerable<TSeason> CreateSeasons();
    protected abstract bool IsOf(TSeason season, QuestState state);

    void ForgetSeasons()
    {
        foreach (var season in seasons)
            season.ResetState();
        seasons = [];
        initialized = false;
    }

    TSeason? Find(QuestState state) => seasons.FirstOrDefault(season => IsOf(season, state));

    void CloseOthers(TSeason? current)
    {
        foreach (var season in seasons)
            if (season != current)
                season.SetOver();
    }
}
