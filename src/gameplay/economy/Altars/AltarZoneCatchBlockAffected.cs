namespace Orrery.Gameplay;

/// <summary>Protected by such altars of the same owner.</summary>
public struct AltarZoneCatchBlockAffected : IStructComponent;
