namespace Orrery.Gameplay;

/// <summary>Altars have given this unit its health once already.</summary>
public struct AltarHealthUnitAffectedRuntime : IStructComponent;
