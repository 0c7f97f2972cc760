namespace Orrery.Gameplay;

/// <summary>The zone contains a main base and can't be captured.</summary>
public struct IsMainZone : IStructComponent;
