using Loam.ECS;
using Orrery.Common;

namespace Orrery.Gameplay.Common.Components
{
    public struct ManaProduction : IStructComponent
    {
        /// <summary>Seconds between two payments.</summary>
        public float time;
        /// <summary>Mana for the owner.</summary>
        public int value;
    }

    public struct ManaProductionOnce : IStructComponent
    {
        /// <summary>Mana for the first owner, once.</summary>
        public int value;
    }

    public struct ManaPointProduction : IStructComponent
    {
        /// <summary>Seconds between two payments.</summary>
        public float time;
        /// <summary>Mana, taken from what is left in the mine.</summary>
        public int value;
    }

    /// <summary>An empty mine stays.</summary>
    public struct ManaPointProductionDontDestroy : IStructComponent;

    public struct PointResourceValue : IStructComponent
    {
        /// <summary>Mana left in a mine.</summary>
        public int value;
    }

    /// <summary>Leaves no ruin.</summary>
    public struct IsBuildingOnce : IStructComponent;

    public struct AutoHitZone : IStructComponent
    {
        /// <summary>Seconds between two hits.</summary>
        public float hitTime;
        /// <summary>World units.</summary>
        public float range;
    }
}

namespace Orrery.Gameplay.Features.Gameplay.Mechanics.BuildingCooldown.Components
{
    /// <summary>Seconds left, and of how many.</summary>
    public struct BuildingProductionCooldown : IStructComponent
    {
        public float value;
        public float time;
    }
}

namespace Orrery.Gameplay.Features.Gameplay.Mechanics.PlayerUpgradeBuilding.Components
{
    public struct BuildingUpgradeInProgress : IStructComponent
    {
        public float time;
        public float timer;
        public UnitType sourceType;
        public UnitType targetType;
        public Entity owner;
        /// <summary>False while the building rises for the first time.</summary>
        public bool isUpgrade;
    }
}

namespace Orrery.Gameplay.Features.Gameplay.Mechanics.BuildUnit.Components
{
    /// <summary>Event of one tick: a unit came out of a building.</summary>
    public struct SpawnUnitEvent : IStructComponent
    {
        public UnitType unitType;
        public float3 targetPos;
        /// <summary>Who made it.</summary>
        public Entity rootEntity;
        /// <summary>Its number within the card's group.</summary>
        public int index;
        public int unitSlot;
        public bool checkUnitSlot;
    }

    /// <summary>Event of one tick: the unit was raised to a level.</summary>
    public struct UpgradeUnitEvent : IStructComponent
    {
        public int level;
    }
}
