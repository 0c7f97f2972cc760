namespace Orrery.Gameplay;

public struct ManaCost : IComponentStatic
{
    /// <summary>Mana for one card.</summary>
    public int cost;
}
