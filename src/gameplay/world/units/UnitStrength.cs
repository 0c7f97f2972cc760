namespace Orrery.Gameplay;

/// <summary>The rarity of the unit's card multiplies its health and damage.</summary>
public struct UnitStrength : IStructComponent
{
    public float factor;
}
