namespace Orrery.Gameplay;

/// <summary>Where a unit stands in its rhythm. Outlives the targets.</summary>
public struct AttackCooldown : IStructComponent
{
    /// <summary>Seconds left of the cycle.</summary>
    public float value;

    /// <summary>Seconds from the cycle's start to its shot; -1 once that was fired.</summary>
    public float attackTime;

    /// <summary>Cycles of the series so far.</summary>
    public int queueCount;

    /// <summary>Seconds left of the pause after a series.</summary>
    public float queueCooldown;
}
