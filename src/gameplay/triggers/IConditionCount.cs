namespace Orrery.Gameplay;

/// <summary>A condition whose measured value can determine how often the actions run.</summary>
public interface IConditionCount
{
    /// <summary>The value from the last <see cref="ICondition.Execute"/>.</summary>
    int count { get; }
}
