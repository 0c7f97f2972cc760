namespace Orrery.Meta;

public sealed class TrainingCamp(Interop.TrainingCamp data)
{
    public long Id { get; } = data.Id;
    public TrainingCampType Type { get; } = data.Type;

    /// <summary>Identifies the castle's grade, and is the displayed bonus: 0.15 for 15 %.</summary>
    public double label { get; } = data.Label;

    public ulong lordId { get; } = data.LordId;

    /// <summary>None in an empty camp.</summary>
    public TrainingCourse? trainingCourse { get; } = data.Course is { } course ? new TrainingCourse(course) : null;
}

/// <summary>A card's training to the next level.</summary>
public sealed class TrainingCourse(TrainingCampCourse data)
{
    /// <summary>A separate object, not the inventory's card.</summary>
    public Card Unit { get; } = Card.CreateCustomCard(data.Unit);

    public int FinalLevel { get; } = data.FinalLevel;

    /// <summary>In UTC, on the server's clock.</summary>
    public DateTime StartTime { get; } = data.StartTime.ToDateTime();

    /// <inheritdoc cref="StartTime"/>
    public DateTime FinishTime { get; } = data.FinishTime.ToDateTime();
}
