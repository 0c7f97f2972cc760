namespace Orrery.Gameplay;

/// <summary>The building's cooldown after creating a unit, in seconds.</summary>
public struct BuildingCooldownData : IComponentStatic
{
    public Item[] items;

    public struct Item
    {
        /// <summary><see cref="UnitType.None"/> for all types that no previous item contains.</summary>
        public int unitType;
        public float cooldown;
    }
}
