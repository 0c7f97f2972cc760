using Loam.ECS;

namespace Orrery.Gameplay;

/// <summary>Upgrades that come by themselves.</summary>
public struct UnitUpgradeByTimeLevels : IComponentStatic, IComponentInitializable
{
    public Item[] levels;

    public readonly void Initialize(in Entity entity) => entity.Set(new UnitUpgradeByTimeLevelsRuntime());

    public struct Item
    {
        /// <summary>Seconds after the start of the battle.</summary>
        public float time;
        public DataConfig config;
    }
}

public struct UnitUpgradeByTimeLevelsRuntime : IStructComponent;
