namespace Orrery.Gameplay;

/// <summary>The share of health that perks gave, for the bar over the unit.</summary>
public struct UnitAdditionalHealth : IStructComponent
{
    public float factor;
}
