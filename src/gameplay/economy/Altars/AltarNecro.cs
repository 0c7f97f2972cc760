using Loam.ECS;

namespace Orrery.Gameplay;

/// <summary>The building raises its owner's fallen.</summary>
public struct AltarNecro : IStructComponent;

/// <summary>Shown at the altar when it raises somebody.</summary>
public struct AltarNecroEffect : IComponentStatic
{
    /// <summary>Seconds.</summary>
    public float duration;
    public Tessform? viewSource;
}

/// <summary>As what altars raise the unit.</summary>
public struct AltarNecroAffected : IComponentStatic, IComponentInitializable
{
    public DataConfig? config;

    /// <summary>Seconds that the raised live; 0 for as long as they can.</summary>
    public float lifetime;

    public readonly void Initialize(in Entity entity) => entity.Set(new AltarNecroAffectedRuntime());
}

public struct AltarNecroAffectedRuntime : IStructComponent;

/// <summary>Shown where the unit fell, once for each altar.</summary>
public struct AltarNecroAffectedOnceEffect : IComponentStatic
{
    /// <summary>Seconds.</summary>
    public float duration;
    public Tessform? viewSource;
}

/// <summary>Goes along with each of the raised.</summary>
public struct AltarNecroAffectedEffect : IComponentStatic
{
    public Tessform? viewSource;
}

/// <summary>Raised by an altar, and never again.</summary>
public struct IsAltarNecroEmitted : IStructComponent;
