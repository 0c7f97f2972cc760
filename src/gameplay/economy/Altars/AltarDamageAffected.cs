namespace Orrery.Gameplay;

public struct AltarDamageAffected : IStructComponent;
