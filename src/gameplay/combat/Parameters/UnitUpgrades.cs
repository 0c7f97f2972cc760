using Loam.ECS;

namespace Orrery.Gameplay.Features.Gameplay.Mechanics.UnitUpgrades.Components
{
    public struct UnitUpgradeLevel : IStructComponent
    {
        public int value;
    }

    /// <summary>The template that each upgrade level applies; the first entry is level 0.</summary>
    public struct UnitUpgradeLevels : IComponentStatic
    {
        public Item[] levels;

        public struct Item
        {
            public DataConfig config;
        }
    }
}

namespace Orrery.Gameplay.Features.Gameplay.Core.Units.Components
{
    /// <summary>What a building can become, at what price.</summary>
    public struct UnitUpgrades : IComponentStatic
    {
        public Item[] toUnits;

        public struct Item
        {
            public int mana;
            /// <summary>Seconds of work.</summary>
            public float time;
            public Orrery.Common.UnitType unitType;
        }
    }

    /// <summary>What the building menu offers.</summary>
    public struct IsConvertable : IStructComponent
    {
        public Item[] to;

        public struct Item
        {
            public ConvertMode convertMode;
            public int unitType;
        }
    }

    public enum ConvertMode { Build, Upgrade, Convert }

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

    public struct UnitUpgradeByTimeLevel : IStructComponent
    {
        public int value;
    }
}

namespace Orrery.Gameplay.Features.Gameplay.Mechanics.UnitGlobalUpgrades.Components
{
    /// <summary>The unit's level follows from how many buildings of a kind its owner has.</summary>
    public struct GlobalUpgrades : IStructComponent
    {
        /// <summary>Type id of the building. The first gives no level, each further one gives one.</summary>
        public int buildingType;
    }
}
