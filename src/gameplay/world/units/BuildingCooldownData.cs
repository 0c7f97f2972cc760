namespace Orrery.Gameplay;

/// <summary>Seconds that a building rests after making a unit.</summary>
public struct BuildingCooldownData : IComponentStatic
{
    public Item[] items;

    public struct Item
    {
        /// <summary>None for all whom no item before has named.</summary>
        public int unitType;
        public float cooldown;
    }
}
