namespace Orrery.Gameplay;

/// <summary>The zone of this building can't be captured in this tick.</summary>
public struct AvoidCatchFlag : IStructComponent;
