namespace Orrery.Gameplay;

/// <summary>Seconds that a building rests after making a unit.</summary>
public struct BuildingCooldownData : IComponentStatic
{
    public Item[] items;

    public struct Item
    {
        /// <summary><see cref="UnitType.None"/> for all types without an earlier item.</summary>
        public int unitType;
        public float cooldown;
    }
}
