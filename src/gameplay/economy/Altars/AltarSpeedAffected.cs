namespace Orrery.Gameplay;

public struct AltarSpeedAffected : IStructComponent;
