namespace Orrery.Gameplay;

/// <summary>While the altar exists, zones with buildings that it protects can't be captured.</summary>
public struct AltarZoneCatchBlock : IStructComponent;
