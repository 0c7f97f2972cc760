namespace Orrery.Gameplay;

/// <summary>A condition whose measure says how often the actions run.</summary>
public interface IConditionCount
{
    /// <summary>Of the last <see cref="ICondition.Execute"/>.</summary>
    int count { get; }
}
