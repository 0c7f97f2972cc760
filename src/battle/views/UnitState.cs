namespace Orrery.Views;

/// <summary>What a unit is doing, as far as one can see it.</summary>
[Flags]
public enum UnitState
{
    Undefined = 0,
    Idle = 1,
    Move = 2,
    Attack = 4,
}

/// <summary>Where a figure turns to.</summary>
public enum OrientationSource
{
    /// <summary>It stays as it stands.</summary>
    Undefined,

    MoveData,
    AttackData,
}

/// <summary>Turns a cooldown that runs down into a motion that runs up.</summary>
public struct AnimatorCooldown
{
    /// <summary>Seconds of the whole motion.</summary>
    public float animationDuration;

    /// <summary>How far the motion is: 1 at its end, more afterwards.</summary>
    public readonly float CalculateFrame(float cooldownCurrent, float cooldownDuration) => (cooldownDuration - cooldownCurrent) / animationDuration;
}
