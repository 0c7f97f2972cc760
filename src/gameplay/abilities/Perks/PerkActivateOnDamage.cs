namespace Orrery.Gameplay;

/// <summary>Activates the perk when the unit is damaged.</summary>
public struct PerkActivateOnDamage : IComponentStatic;
