namespace Orrery.Gameplay;

/// <summary>What an activation changes on whatever has caused it: a bullet, a hit, a unit.</summary>
public struct PerkSourceConfigsOverride : IComponentStatic
{
    public Item[] configs;

    public struct Item
    {
        /// <summary>Only for these units, whatever their rarity; empty for all.</summary>
        public int[] appliesToUnitTypes;
        public DataConfig? config;
    }
}
