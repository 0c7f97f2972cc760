namespace Orrery.Gameplay;

public struct ManaCost : IComponentStatic
{
    /// <summary>Cost of the card in mana.</summary>
    public int cost;
}
