namespace Orrery.Gameplay;

public struct UnitAttackLayer : IStructComponent
{
    /// <summary>The layers that the unit can hit. Its bullets have the same value.</summary>
    public Layer value;
}
