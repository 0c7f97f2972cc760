namespace Orrery.Gameplay;

public enum ConditionResult
{
    Failed,
    Success,

    /// <summary>The condition fails, but its stored state is kept. This matters for conditions that only count at the moment when they become true.</summary>
    FailedNoWrite,

    /// <summary>The condition succeeds whatever its previous state was, and doesn't change how often the actions run.</summary>
    SuccessForced,
}
