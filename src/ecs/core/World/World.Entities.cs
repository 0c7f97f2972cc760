using Hollin;

namespace Loam.ECS;

public sealed partial class World
{
    /// <summary>Carries the components that belong to the whole battle.</summary>
    public Entity sharedEntity => currentState!.sharedEntity;

    public int entitiesCapacity { get; private set; }

    /// <param name="name">Only describes the entity in the code. It isn't stored.</param>
    public Entity AddEntity(string name = "", EntityFlag flags = EntityFlag.None)
    {
        var entity = currentState!.storage.Create(flags);
        if ((flags & EntityFlag.OneShot) != 0)
            SetOneShot<IsEntityOneShot>(entity, default);
        return entity;
    }

    /// <summary>
    /// Removes the entity with all its components and views. It is dead at once; its id returns when the running system has
    /// ended. False, with an error in the log, when it was dead already.
    /// </summary>
    /// <param name="cleanUpHierarchy">Removes the entities attached to it as well.</param>
    /// <exception cref="OutOfStateException">The battle has begun and no tick is running.</exception>
    public bool RemoveEntity(in Entity entity, bool cleanUpHierarchy = true)
    {
        if (HasResetState() && isActive && !HasStep(WorldStep.LogicTick))
            OutOfStateException.ThrowWorldStateCheck();
        var removed = entity;
        var state = currentState!;
        if (!state.storage.BeginRemoval(removed))
        {
            Log.Error($"Failed to remove entity {removed}");
            return false;
        }
        try
        {
            WorldStaticCallbacks.RaiseEntityDestroy(state, removed, cleanUpHierarchy);
            entityViews?.DestroyAllViews(removed);
        }
        finally
        {
            state.RemoveAll(removed);
            state.storage.EndRemoval(removed);
        }
        return true;
    }

    public bool IsAlive(int id, ushort generation) => currentState!.storage.IsAlive(id, generation);

    /// <summary>The entity that has the id now, or an empty one.</summary>
    public Entity GetEntityById(int id) => currentState!.storage.GetEntityById(id);

    /// <summary>Appends all living entities in order of creation.</summary>
    public void ForEachEntity(ICollection<Entity> into)
    {
        foreach (int id in currentState!.storage.GetAlive())
            if (GetEntityById(id) is var entity && entity.IsAlive())
                into.Add(entity);
    }

    /// <summary>Gives one entity exactly the components of another.</summary>
    public void CopyFrom(in Entity from, in Entity to, bool copyHierarchy)
    {
        currentState!.CopyComponents(from, to);
        currentState.storage.UpdateFilters();
        WorldStaticCallbacks.RaiseEntityCopyFrom(this, from, to, copyHierarchy);
    }

    /// <summary>
    /// Makes room for so many entities ahead of the battle. All peers need the same number, since it fixes the ids that new
    /// entities get.
    /// </summary>
    public void SetEntitiesCapacity(int capacity)
    {
        var storage = currentState!.storage;
        int missing = capacity - entitiesCapacity - storage.AliveCount;
        entitiesCapacity = capacity;
        for (int i = 0; i < missing; i++)
        {
            var entity = storage.Create(EntityFlag.None);
            storage.BeginRemoval(entity);
            storage.EndRemoval(entity);
        }
        storage.ApplyDead();
    }

    void UseEntityFlags()
    {
        foreach (var entity in entitiesOneShotFilter)
            RemoveEntity(entity);
    }
}
