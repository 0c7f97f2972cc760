namespace Orrery.Gameplay;

/// <summary>When units of the building's owner die, the building revives them.</summary>
public struct AltarNecro : IStructComponent;
