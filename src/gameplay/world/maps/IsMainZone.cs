namespace Orrery.Gameplay;

/// <summary>The zone holds a main base and cannot be captured.</summary>
public struct IsMainZone : IStructComponent;
