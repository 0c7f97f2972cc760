namespace Loam.ECS;

using Loam.ECS.Collections.LowLevel;

/// <summary>Seconds left for each pair of entity and timer index. Part of the state.</summary>
struct TimersStorage : IPlugin
{
    Dictionary<ulong, float> values;

    /// <summary>All timer indexes that were ever used: the way to an entity's timers.</summary>
    HashSet<uint> indexes;

    public readonly void Initialize(int key, ref MemoryAllocator allocator) { }

    public void Set(ref MemoryAllocator allocator, in Entity entity, uint index, float seconds)
    {
        indexes.Add(ref allocator, index);
        values.GetValue(ref allocator, KeyOf(entity, index)) = seconds;
    }

    public readonly bool TryRead(ref MemoryAllocator allocator, in Entity entity, uint index, out float seconds) =>
        values.TryGetValue(in allocator, KeyOf(entity, index), out seconds);

    public bool Remove(ref MemoryAllocator allocator, in Entity entity, uint index) => values.Remove(ref allocator, KeyOf(entity, index));

    public bool RemoveAll(ref MemoryAllocator allocator, in Entity entity)
    {
        if (values.Count == 0)
            return false;
        bool hadAny = false;
        foreach (uint index in indexes.GetEnumerator(ref allocator))
            hadAny |= Remove(ref allocator, entity, index);
        return hadAny;
    }

    public void Update(ref MemoryAllocator allocator, float deltaTime)
    {
        if (values.Count == 0)
            return;
        // Removing only marks an entry, so the walk goes on.
        foreach (ref var timer in values.GetEnumerator(ref allocator))
        {
            timer.value -= deltaTime;
            if (timer.value <= 0f)
                values.Remove(ref allocator, in timer.key);
        }
    }

    static ulong KeyOf(in Entity entity, uint index) => MathUtils.GetKey((uint)entity.id, index);
}
