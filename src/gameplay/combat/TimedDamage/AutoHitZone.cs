namespace Orrery.Gameplay;

public struct AutoHitZone : IStructComponent
{
    /// <summary>Seconds between hits.</summary>
    public float hitTime;

    /// <summary>World units.</summary>
    public float range;
}
