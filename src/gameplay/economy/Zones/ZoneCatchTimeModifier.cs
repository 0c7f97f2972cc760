namespace Orrery.Gameplay;

/// <summary>On a player: how fast they capture zones. On a building: how fast its zone can be captured.</summary>
public struct ZoneCatchTimeModifier : IStructComponent
{
    /// <summary>Factor on the time. Must be above 0.</summary>
    public float timeMultiplier;
}
