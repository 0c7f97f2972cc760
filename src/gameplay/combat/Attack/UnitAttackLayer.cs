namespace Orrery.Gameplay;

public struct UnitAttackLayer : IStructComponent
{
    /// <summary>What the unit can hit; its bullets take it over.</summary>
    public Layer value;
}
