namespace Orrery.Gameplay;

public struct PerkCardCostChange : IComponentStatic
{
    /// <summary>The cost is rounded up.</summary>
    public float cardCostMultiplier;
}
