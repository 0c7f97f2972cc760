namespace Orrery.Gameplay;

/// <summary>While the altar stands, the zones of the buildings that it protects can't be captured.</summary>
public struct AltarZoneCatchBlock : IStructComponent;
