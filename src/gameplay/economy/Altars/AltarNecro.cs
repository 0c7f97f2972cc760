namespace Orrery.Gameplay;

/// <summary>The building raises its owner's fallen.</summary>
public struct AltarNecro : IStructComponent;
