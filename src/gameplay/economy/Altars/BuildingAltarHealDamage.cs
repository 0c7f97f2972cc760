namespace Orrery.Gameplay;

/// <summary>The building periodically heals or damages units in the zones of its team.</summary>
public struct BuildingAltarHealDamage : IComponentStatic, IComponentInitializable
{
    /// <summary>Interval in seconds.</summary>
    public float time;

    /// <summary>The first item that matches a unit is used. Units that match none aren't affected.</summary>
    public Item[] items;

    public readonly void Initialize(in Entity entity) => entity.Set(new BuildingAltarHealDamageRuntime());

    public struct Item
    {
        /// <summary>None for all groups.</summary>
        public UnitGroupType groupType;

        /// <summary>0 for all units of all groups.</summary>
        public int unitType;

        /// <summary>Health that a unit loses. Negative values heal.</summary>
        public float value;

        /// <summary>True to affect units of the altar's team, false for all others.</summary>
        public bool filterAllies;
    }
}

public struct BuildingAltarHealDamageRuntime : IStructComponent;

public struct BuildingAltarHealDamageTimer : IStructComponent
{
    /// <summary>Seconds until the altar heals or damages units again.</summary>
    public float value;
}
