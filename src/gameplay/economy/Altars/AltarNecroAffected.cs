namespace Orrery.Gameplay;

/// <summary>The units that altars create when this unit dies.</summary>
public struct AltarNecroAffected : IComponentStatic, IComponentInitializable
{
    public DataConfig? config;

    /// <summary>Seconds for which these units live; 0 for no limit.</summary>
    public float lifetime;

    public readonly void Initialize(in Entity entity) => entity.Set(new AltarNecroAffectedRuntime());
}

public struct AltarNecroAffectedRuntime : IStructComponent;

/// <summary>Shown where the unit died, once for each altar.</summary>
public struct AltarNecroAffectedOnceEffect : IComponentStatic
{
    /// <summary>Seconds.</summary>
    public float duration;
    public Tessform? viewSource;
}

/// <summary>Shown on each of the new units.</summary>
public struct AltarNecroAffectedEffect : IComponentStatic
{
    public Tessform? viewSource;
}
