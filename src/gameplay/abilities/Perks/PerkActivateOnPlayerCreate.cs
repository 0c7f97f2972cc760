namespace Orrery.Gameplay;

/// <summary>Applies the perk to the card itself, once, when its player joins.</summary>
public struct PerkActivateOnPlayerCreate : IComponentStatic;
