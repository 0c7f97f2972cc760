namespace Orrery.Gameplay;

public struct UnitFireCooldown : IStructComponent
{
    /// <summary>Seconds between two attacks.</summary>
    public float value;

    /// <summary>Seconds from the start of an attack to its hit.</summary>
    public float attackTime;

    /// <summary>Number of attacks in a series, after which there is a pause; 0 for no pauses.</summary>
    public int queueCount;

    /// <summary>Length of the pause, in seconds.</summary>
    public float queueCooldown;

    /// <summary>Seconds per attack, including a share of the pause.</summary>
    public readonly float average => value + (queueCount > 0 ? queueCooldown / queueCount : 0f);
}
