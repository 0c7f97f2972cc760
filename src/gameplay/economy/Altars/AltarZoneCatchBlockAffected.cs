namespace Orrery.Gameplay;

/// <summary>The building is protected by such altars of the same owner.</summary>
public struct AltarZoneCatchBlockAffected : IStructComponent;
