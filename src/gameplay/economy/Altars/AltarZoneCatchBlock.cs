namespace Orrery.Gameplay;

/// <summary>While the building stands, nobody takes the zones of what it protects.</summary>
public struct AltarZoneCatchBlock : IStructComponent;
