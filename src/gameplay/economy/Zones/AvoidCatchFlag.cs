namespace Orrery.Gameplay;

/// <summary>For one tick: nobody takes the zone in which this stands.</summary>
public struct AvoidCatchFlag : IStructComponent;
