namespace Orrery.Gameplay;

/// <summary>For one tick: the zone of this building can't be captured.</summary>
public struct AvoidCatchFlag : IStructComponent;
