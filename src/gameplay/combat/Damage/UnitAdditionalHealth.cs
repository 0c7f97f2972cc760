namespace Orrery.Gameplay;

/// <summary>The share of health that comes from perks, shown in the bar over the unit.</summary>
public struct UnitAdditionalHealth : IStructComponent
{
    public float factor;
}
