namespace Orrery.Gameplay;

/// <summary>The zone or building can be captured.</summary>
public struct IsUnitCatchable : IStructComponent;
