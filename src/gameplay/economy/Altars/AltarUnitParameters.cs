using Loam.ECS;

namespace Orrery.Gameplay;

/// <summary>The building makes all units of its team better.</summary>
public struct AltarUnitParameters : IComponentStatic, IComponentInitializable
{
    public Item[] items;

    public readonly void Initialize(in Entity entity) => entity.Set(new AltarUnitParametersRuntime());

    public struct Item
    {
        public Type type;

        /// <summary>Share that is added: 0.25 for a quarter more.</summary>
        public float percent;
    }

    public enum Type
    {
        None,
        Speed,
        Health,
        Damage,
        SightRange,
    }
}

public struct AltarUnitParametersRuntime : IStructComponent;

public struct AltarSpeedAffected : IStructComponent;

public struct AltarHealthAffected : IStructComponent;

public struct AltarDamageAffected : IStructComponent;

public struct AltarSightRangeAffected : IStructComponent;

/// <summary>Altars have given this unit its health once already.</summary>
public struct AltarHealthUnitAffectedRuntime : IStructComponent;

// On players: 1 without an altar.

public struct PlayerAltarSpeed : IStructComponent
{
    public float factor;
}

public struct PlayerAltarHealth : IStructComponent
{
    public float factor;
}

public struct PlayerAltarDamage : IStructComponent
{
    public float factor;
}

public struct PlayerAltarSightRange : IStructComponent
{
    public float factor;
}
