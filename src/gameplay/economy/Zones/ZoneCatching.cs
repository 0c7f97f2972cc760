using Loam.ECS;

namespace Orrery.Gameplay;

/// <summary>On a player: how fast he takes zones.</summary>
public struct ZoneCatchTimeModifier : IStructComponent
{
    /// <summary>Factor on the time. Above 0.</summary>
    public float timeMultiplier;
}

/// <summary>For one tick: nobody takes the zone in which this stands.</summary>
public struct AvoidCatchFlag : IStructComponent;
