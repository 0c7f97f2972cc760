namespace Orrery.Gameplay;

/// <summary>The unit picks up boxes that it passes.</summary>
public struct IsUnitCanTakeDrop : IStructComponent;
