namespace Orrery.Gameplay;

/// <summary>Creates short-lived effects as separate entities. Without a view, no effect is created and the empty entity is returned.</summary>
public static class EffectUtils
{
    public static Entity Spawn(float3 position, float lifetime, ViewId effectViewId)
    {
        var effect = Worlds.current.AddEntity("Effect");
        effect.Set(new IsEffect());
        effect.SetPosition(position);
        effect.Set(
            new EffectInitialization
            {
                position = position,
                lifetime = lifetime,
                viewSourceId = effectViewId,
            },
            ComponentLifetime.NotifyAllSystems
        );
        return effect;
    }

    public static Entity Spawn(float3 position, float lifetime, Tessform? effectViewSource) =>
        effectViewSource == null ? Entity.Empty : Spawn(position, lifetime, Worlds.current.RegisterViewSource(effectViewSource));

    /// <summary>The effect follows the root.</summary>
    public static Entity Spawn(in Entity root, float lifetime, Tessform? effectViewSource) =>
        effectViewSource == null ? Entity.Empty : Spawn(in root, lifetime, Worlds.current.RegisterViewSource(effectViewSource));

    /// <summary>The effect follows the root.</summary>
    public static Entity Spawn(in Entity root, float lifetime, ViewId effectViewSourceViewId)
    {
        var effect = Spawn(root.GetPosition(), lifetime, effectViewSourceViewId);
        effect.SetParent(in root, worldPositionStays: true);
        return effect;
    }

    public static void PlayOnSpawn(in Entity entity)
    {
        if (!entity.TryReadStatic(out EffectOnSpawn source))
            return;
        var effect = Spawn(entity.GetPosition(), source.duration, source.viewSource);
        if (effect.IsEmpty())
            return;
        effect.SetRotation(entity.GetRotation());
        UnitUtils.SetOwner(in effect, UnitUtils.GetOwner(in entity), sendEvent: false);
    }

    public static Entity PlayOnSpawn<T>(in Entity entity, float3 position, quaternion rotation)
        where T : struct, IEffectOnSpawn
    {
        if (!entity.TryReadStatic(out T source))
            return Entity.Empty;
        var effect = Spawn(position + rotation * source.Offset, source.Duration, source.ViewSource);
        if (effect.IsEmpty())
            return effect;
        effect.SetRotation(rotation);
        UnitUtils.SetOwner(in effect, UnitUtils.GetOwner(in entity), sendEvent: false);
        return effect;
    }

    public static void PlayOnHit(in Entity entity) => Play<EffectOnHit>(in entity);

    public static void PlayOnHeal(in Entity entity) => Play<EffectOnHeal>(in entity);

    public static void PlayOnDestroy(in Entity entity) => Play<EffectOnDestroy>(in entity);

    public static void PlayOnCatch(in Entity entity) => Play<EffectOnCatch>(in entity);

    public static void PlayOnBuildingComplete(in Entity entity) => Play<EffectOnBuildingComplete>(in entity);

    static void Play<T>(in Entity entity)
        where T : struct, IUnitEffect
    {
        if (!entity.TryReadStatic(out T source))
            return;
        var effect = Spawn(entity.GetPosition(), source.Duration, source.ViewSource);
        if (!effect.IsEmpty())
            UnitUtils.SetOwner(in effect, UnitUtils.GetOwner(in entity), sendEvent: false);
    }
}
