namespace Orrery.Gameplay;

/// <summary>The state of a unit's attack cycle. It is kept when the unit loses its targets.</summary>
public struct AttackCooldown : IStructComponent
{
    /// <summary>Seconds until the cycle ends.</summary>
    public float value;

    /// <summary>Seconds from the cycle's start to its shot; -1 after the shot.</summary>
    public float attackTime;

    /// <summary>Number of shots in the current series.</summary>
    public int queueCount;

    /// <summary>Seconds until the pause after a series ends.</summary>
    public float queueCooldown;
}
