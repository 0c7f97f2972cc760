namespace Orrery.Gameplay;

/// <summary>The share of armour that perks gave, for the bar over the unit.</summary>
public struct UnitAdditionalArmor : IStructComponent
{
    public float factor;
}
