namespace Orrery.Gameplay;

/// <summary>The perk changes the card itself, once, when its player joins.</summary>
public struct PerkActivateOnPlayerCreate : IComponentStatic;
