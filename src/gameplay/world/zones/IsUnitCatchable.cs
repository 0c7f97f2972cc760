namespace Orrery.Gameplay;

/// <summary>Can be captured.</summary>
public struct IsUnitCatchable : IStructComponent;
