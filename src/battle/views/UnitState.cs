namespace Orrery.Views;

/// <summary>What a unit visibly does.</summary>
[Flags]
public enum UnitState
{
    Undefined = 0,
    Idle = 1,
    Move = 2,
    Attack = 4,
}

/// <summary>What decides the direction of a figure.</summary>
public enum OrientationSource
{
    /// <summary>The figure keeps its direction.</summary>
    Undefined,

    MoveData,
    AttackData,
}

/// <summary>Converts a cooldown, which counts down, into the progress of a motion.</summary>
public struct AnimatorCooldown
{
    /// <summary>Seconds of the whole motion.</summary>
    public float animationDuration;

    /// <summary>Progress of the motion: 1 at its end, more afterwards.</summary>
    public readonly float CalculateFrame(float cooldownCurrent, float cooldownDuration) => (cooldownDuration - cooldownCurrent) / animationDuration;
}
