namespace Orrery.Gameplay;

/// <summary>Upgrades that the unit gets automatically at a certain age.</summary>
public struct UnitUpgradeByTimeLevels : IComponentStatic, IComponentInitializable
{
    public Item[] levels;

    public readonly void Initialize(in Entity entity) => entity.Set(new UnitUpgradeByTimeLevelsRuntime());

    public struct Item
    {
        /// <summary>The unit's age in seconds at which it gets the upgrade.</summary>
        public float time;

        /// <summary>Factor on health, armour and damage: 1.2 increases them by a fifth, 0 doesn't change them.</summary>
        public float factor;

        /// <summary>Scale of the unit's model; 1 is its original size.</summary>
        public float size;

        /// <summary>Other components that change.</summary>
        public DataConfig? config;
    }
}

public struct UnitUpgradeByTimeLevelsRuntime : IStructComponent;
