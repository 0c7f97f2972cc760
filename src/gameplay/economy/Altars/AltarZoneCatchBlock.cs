using Loam.ECS;

namespace Orrery.Gameplay;

/// <summary>While the building stands, nobody takes the zones of what it protects.</summary>
public struct AltarZoneCatchBlock : IStructComponent;

/// <summary>Protected by such altars of the same owner.</summary>
public struct AltarZoneCatchBlockAffected : IStructComponent;
