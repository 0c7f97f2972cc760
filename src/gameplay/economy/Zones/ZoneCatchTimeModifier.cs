namespace Orrery.Gameplay;

/// <summary>On a player: how fast he takes zones. On a building: how fast its zone gives way to anybody.</summary>
public struct ZoneCatchTimeModifier : IStructComponent
{
    /// <summary>Factor on the time. Above 0.</summary>
    public float timeMultiplier;
}
