namespace Orrery.Gameplay;

/// <summary>Components that each activation changes on the entity that caused it: a bullet, hit or unit.</summary>
public struct PerkSourceConfigsOverride : IComponentStatic
{
    public Item[] configs;

    public struct Item
    {
        /// <summary>Limits the change to these unit types, regardless of rarity; empty for all.</summary>
        public int[] appliesToUnitTypes;
        public DataConfig? config;
    }
}
