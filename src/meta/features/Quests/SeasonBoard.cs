namespace Orrery.Meta;

/// <summary>A board with consecutive seasons, at most one of them current.</summary>
public abstract class SeasonBoard<TSeason>
    where TSeason : QuestSeason
{
    /// <summary>In the configuration's order. Replaced at each load, so subscribe again.</summary>
    public IReadOnlyList<TSeason> seasons { get; private set; } = [];

    /// <summary>A season is running. Published after each full update, when another season may be current.</summary>
    public ObservableValue<bool> seasonAvailable { get; } = new();

    protected bool initialized { get; private set; }

    /// <param name="seasonChanged">Recreates the seasons, even if they exist.</param>
    public void Initialize(bool seasonChanged)
    {
        if (seasonChanged)
            ClearSeasons();
        Initialize();
    }

    public virtual void Initialize()
    {
        if (initialized)
            return;
        seasons = [.. CreateSeasons()];
        initialized = true;
    }

    /// <summary>Applies the server's full state.</summary>
    public virtual void SetServerData(QuestState? currentState, IEnumerable<QuestState> previousStates)
    {
        foreach (var state in previousStates)
            Find(state)?.SetState(state);
        if (currentState is null)
            EndOtherSeasons(null);
        SetCurrentState(currentState);
        seasonAvailable.Value = GetCurrentSeason() is not null;
    }

    public void SetCurrentState(QuestState? state)
    {
        if (state is null || Find(state) is not { } season)
            return;
        EndOtherSeasons(season);
        season.SetState(state, true);
    }

    /// <summary>Applies an update of one season.</summary>
    public void UpdateState(QuestState? state)
    {
        if (state is not null)
            Find(state)?.SetState(state);
    }

    public virtual TSeason? GetCurrentSeason() => seasons.FirstOrDefault(season => season.isCurrentSeason);

    public virtual void ResetState() => ClearSeasons();

    protected abstract IEnumerable<TSeason> CreateSeasons();
    protected abstract bool Matches(TSeason season, QuestState state);

    void ClearSeasons()
    {
        foreach (var season in seasons)
            season.ResetState();
        seasons = [];
        initialized = false;
    }

    TSeason? Find(QuestState state) => seasons.FirstOrDefault(season => Matches(season, state));

    void EndOtherSeasons(TSeason? current)
    {
        foreach (var season in seasons)
            if (season != current)
                season.EndSeason();
    }
}
