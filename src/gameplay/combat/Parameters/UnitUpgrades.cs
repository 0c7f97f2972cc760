namespace Orrery.Gameplay;

/// <summary>What a building can become, at what price.</summary>
public struct UnitUpgrades : IComponentStatic
{
    public Item[] toUnits;

    public struct Item
    {
        public int mana;

        /// <summary>Seconds of work.</summary>
        public float time;

        /// <summary>0 for the next level of the same building.</summary>
        public int unitType;
    }
}
