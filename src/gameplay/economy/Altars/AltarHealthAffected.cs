namespace Orrery.Gameplay;

public struct AltarHealthAffected : IStructComponent;
