namespace Orrery.Gameplay;

public struct AltarSightRangeAffected : IStructComponent;
