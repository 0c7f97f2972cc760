namespace Orrery.Meta;

/// <summary>One season of a board that restarts regularly.</summary>
public abstract class QuestSeason(int id, DateTime startDate, DateTime endDate) : Quest
{
    /// <summary>The season's number.</summary>
    public int id { get; } = id;

    /// <summary>In UTC.</summary>
    public DateTime startDate { get; } = startDate;

    /// <inheritdoc cref="startDate"/>
    public DateTime endDate { get; } = endDate;

    public bool isCurrentSeason { get; private set; }

    public virtual void SetState(QuestState? newState, bool isCurrent)
    {
        SetState(newState);
        isCurrentSeason = isCurrent;
    }

    internal void EndSeason() => isCurrentSeason = false;
}
