namespace Orrery.Gameplay;

/// <summary>The share of armour that comes from perks, shown in the bar over the unit.</summary>
public struct UnitAdditionalArmor : IStructComponent
{
    public float factor;
}
