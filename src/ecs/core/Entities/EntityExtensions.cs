namespace Loam.ECS;

/// <summary>
/// Components of an entity in the current world. <c>Read</c> only looks; <c>Get</c> means that you write. Code that draws
/// must never call <c>Get</c>, <c>Set</c> or <c>Remove</c>: every such call changes the simulation.
/// </summary>
public static class EntityExtensionsV2
{
    /// <summary>
    /// The component for writing; the entity gets an empty one when it lacks it. The reference stays good until the running
    /// system ends, also when other entities get such a component meanwhile, but not after this one was removed.
    /// </summary>
    public static ref T Get<T>(this scoped in Entity entity)
        where T : struct, IStructComponent => ref Worlds.active!.currentState!.Get<T>(entity);

    /// <summary>The component as it is, or an empty one when the entity lacks it. Never copies and never creates anything.</summary>
    public static ref readonly T Read<T>(this scoped in Entity entity)
        where T : struct, IStructComponent => ref Worlds.active!.currentState!.Read<T>(entity);

    public static bool Has<T>(this in Entity entity)
        where T : struct, IStructComponent => Worlds.active!.currentState!.Has<T>(entity);

    /// <summary>False, with an empty value, when the entity lacks the component.</summary>
    public static bool TryRead<T>(this in Entity entity, out T value)
        where T : struct, IStructComponent => Worlds.active!.currentState!.TryRead(entity, out value);

    /// <summary>Sets a tag, or an empty component.</summary>
    public static Entity Set<T>(this in Entity entity)
        where T : struct, IStructComponent => entity.Set<T>(default(T));

    /// <summary>Sets the component, which takes over what the value owns in the state's memory.</summary>
    public static Entity Set<T>(this in Entity entity, in T value)
        where T : struct, IStructComponent
    {
        Worlds.active!.currentState!.Set(entity, value);
        return entity;
    }

    /// <summary>Sets a tag that goes on its own.</summary>
    /// <inheritdoc cref="Set{T}(in Entity, in T, ComponentLifetime, float)" path="/param"/>
    public static Entity Set<T>(this in Entity entity, ComponentLifetime lifetime, float seconds = 0f)
        where T : struct, IStructComponent => entity.Set(default(T), lifetime, seconds);

    /// <summary>Sets a component that goes on its own.</summary>
    /// <param name="seconds">0 for one tick. Otherwise an entity that has the component already keeps it as it is.</param>
    public static Entity Set<T>(this in Entity entity, in T value, ComponentLifetime lifetime, float seconds = 0f)
        where T : struct, IStructComponent
    {
        Worlds.active!.currentState!.Set(entity, value, lifetime, seconds);
        return entity;
    }

    /// <summary>False when the entity did not have the component.</summary>
    public static bool Remove<T>(this in Entity entity)
        where T : struct, IStructComponent => Worlds.active!.currentState!.Remove<T>(entity);

    /// <summary>Gives the entity the component of the source, or removes it when the source has none.</summary>
    public static Entity SetAs<T>(this in Entity entity, in Entity source)
        where T : struct, IStructComponent
    {
        var state = Worlds.active!.currentState!;
        if (state.Has<T>(source))
            AllComponentTypes<T>.type.CopyBetween(state, source, entity);
        else
            state.Remove<T>(entity);
        return entity;
    }

    /// <inheritdoc cref="World.SetOneShot{T}"/>
    public static Entity SetOneShot<T>(this in Entity entity, in T value = default)
        where T : struct, IComponentOneShot
    {
        Worlds.active!.SetOneShot(entity, value);
        return entity;
    }

    public static bool RemoveOneShot<T>(this in Entity entity)
        where T : struct, IComponentOneShot => Worlds.active!.RemoveOneShot<T>(entity);

    public static bool HasOneShot<T>(this in Entity entity)
        where T : struct, IComponentOneShot => Worlds.active!.HasOneShot<T>(entity);

    /// <inheritdoc cref="Read{T}"/>
    public static ref readonly T ReadOneShot<T>(this scoped in Entity entity)
        where T : struct, IComponentOneShot => ref Worlds.active!.currentState!.Read<T>(entity);
}

public static class EntityExtensions
{
    /// <summary>Removes the entity now, with those attached to it.</summary>
    public static bool Destroy(this in Entity entity) => Worlds.current.RemoveEntity(entity);

    /// <inheritdoc cref="World.CopyFrom"/>
    public static Entity CopyFrom(this in Entity entity, in Entity fromEntity, bool copyHierarchy = false)
    {
        Worlds.current.CopyFrom(fromEntity, entity, copyHierarchy);
        return entity;
    }
}
