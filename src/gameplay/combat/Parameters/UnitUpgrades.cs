namespace Orrery.Gameplay;

/// <summary>The buildings to which a building can be upgraded, with their prices.</summary>
public struct UnitUpgrades : IComponentStatic
{
    public Item[] toUnits;

    public struct Item
    {
        public int mana;

        /// <summary>Duration of the upgrade, in seconds.</summary>
        public float time;

        /// <summary>0 for the next level of the same building.</summary>
        public int unitType;
    }
}
