namespace Orrery.Gameplay;

public struct AutoHitZone : IStructComponent
{
    /// <summary>Seconds between two hits.</summary>
    public float hitTime;

    /// <summary>World units.</summary>
    public float range;
}
