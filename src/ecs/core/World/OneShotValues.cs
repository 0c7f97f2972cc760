namespace Loam.ECS;

/// <summary>The one-shot components of one type, in the order in which they were set.</summary>
abstract class OneShotValues
{
    public abstract bool Remove(int entityId);

    /// <summary>Removes all components the way a caller would, so that filters and versions follow.</summary>
    public abstract void RemoveEach(World world);

    /// <summary>Another state is in place. Its filters know who has such a component, and that is what counts; values start anew.</summary>
    public abstract void Follow(World world);
}

sealed class OneShotValues<T> : OneShotValues where T : struct
{
    readonly Dictionary<int, T> values = [];
    readonly List<Entity> order = [];

    public bool Has(int entityId) => values.ContainsKey(entityId);

    public T Read(int entityId) => values.GetValueOrDefault(entityId);

    public bool Set(in Entity entity, in T value)
    {
        bool isNew = !values.ContainsKey(entity.id);
        values[entity.id] = value;
        if (isNew)
            order.Add(entity);
        return isNew;
    }

    public override bool Remove(int entityId) => values.Remove(entityId);

    public override void RemoveEach(World world)
    {
        // By id, which a rollback does not change.
        order.Sort();
        foreach (var entity in order)
            if (entity.IsAlive())
                world.RemoveOneShot<T>(entity);
        order.Clear();
        values.Clear();
    }

    public override void Follow(World world)
    {
        order.Clear();
        values.Clear();
        int filterTypeId = world.FilterTypeIdOf(AllComponentTypes<T>.typeId);
        var storage = world.currentState!.storage;
        foreach (int id in storage.GetAlive())
            if (storage.GetEntityById(id) is var entity && storage.IsAlive(id, entity.generation) && storage.IsFiledUnder(id, filterTypeId))
                Set(entity, default);
    }
}
