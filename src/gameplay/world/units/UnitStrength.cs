namespace Orrery.Gameplay;

/// <summary>Factor on the unit's health and damage, from the rarity of its card.</summary>
public struct UnitStrength : IStructComponent
{
    public float factor;
}
