namespace Orrery.Gameplay;

/// <summary>Acts while the unit is being hurt.</summary>
public struct PerkActivateOnDamage : IComponentStatic;
