namespace Orrery.Gameplay;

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
