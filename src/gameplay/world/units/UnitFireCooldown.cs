namespace Orrery.Gameplay;

public struct UnitFireCooldown : IStructComponent
{
    /// <summary>Seconds between two attacks.</summary>
    public float value;

    /// <summary>Seconds from the start of an attack to its hit.</summary>
    public float attackTime;

    /// <summary>Attacks in a row before a pause; 0 for no pauses.</summary>
    public int queueCount;

    /// <summary>Seconds of the pause.</summary>
    public float queueCooldown;
}
