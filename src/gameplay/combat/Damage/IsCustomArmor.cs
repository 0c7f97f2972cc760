namespace Orrery.Gameplay;

/// <summary>The armour comes from a perk, not from the template.</summary>
public struct IsCustomArmor : IStructComponent;
