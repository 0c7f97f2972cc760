namespace Loam.ECS;

/// <summary>The one-shot components of one type, in the order in which they were set.</summary>
abstract class OneShotValues
{
    public abstract bool Remove(int entityId);

    /// <summary>Removes all components the way a caller would, so that filters and versions follow.</summary>
    public abstract void RemoveEach(World world);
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
        foreach (var entity in order)
            if (entity.IsAlive())
                world.RemoveOneShot<T>(entity);
        order.Clear();
        values.Clear();
    }
}
