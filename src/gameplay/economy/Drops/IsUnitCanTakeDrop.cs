namespace Orrery.Gameplay;

/// <summary>The unit takes the boxes that it comes by.</summary>
public struct IsUnitCanTakeDrop : IStructComponent;
