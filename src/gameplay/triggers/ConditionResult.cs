namespace Orrery.Gameplay;

public enum ConditionResult
{
    Failed,
    Success,

    /// <summary>Fails without readying a condition that counts only when it begins to hold.</summary>
    FailedNoWrite,

    /// <summary>Passes whatever was before, and adds no count.</summary>
    SuccessForced,
}
