namespace Orrery.Gameplay;

/// <summary>Upgrades that come by themselves.</summary>
public struct UnitUpgradeByTimeLevels : IComponentStatic, IComponentInitializable
{
    public Item[] levels;

    public readonly void Initialize(in Entity entity) => entity.Set(new UnitUpgradeByTimeLevelsRuntime());

    public struct Item
    {
        /// <summary>Seconds that the unit must have lived.</summary>
        public float time;

        /// <summary>How many times as much health, armour and damage as before: 1.2 for a fifth more. 0 leaves them.</summary>
        public float factor;

        /// <summary>How large it looks then: 1 as at first.</summary>
        public float size;

        /// <summary>Whatever else changes.</summary>
        public DataConfig? config;
    }
}

public struct UnitUpgradeByTimeLevelsRuntime : IStructComponent;
