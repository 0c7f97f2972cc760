namespace Orrery.Gameplay;

/// <summary>The building heals or hurts, at a steady beat, units in the zones of its team.</summary>
public struct BuildingAltarHealDamage : IComponentStatic, IComponentInitializable
{
    /// <summary>Seconds between two beats.</summary>
    public float time;

    /// <summary>The first that fits a unit counts; units that none fits are left alone.</summary>
    public Item[] items;

    public readonly void Initialize(in Entity entity) => entity.Set(new BuildingAltarHealDamageRuntime());

    public struct Item
    {
        /// <summary>None for every group.</summary>
        public UnitGroupType groupType;

        /// <summary>0 for every unit of every group.</summary>
        public int unitType;

        /// <summary>Health that a unit loses, or gets when it is below 0.</summary>
        public float value;

        /// <summary>True for units of the altar's team, false for all others.</summary>
        public bool filterAllies;
    }
}

public struct BuildingAltarHealDamageRuntime : IStructComponent;

public struct BuildingAltarHealDamageTimer : IStructComponent
{
    /// <summary>Seconds until the next beat.</summary>
    public float value;
}
