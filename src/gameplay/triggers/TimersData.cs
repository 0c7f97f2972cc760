namespace Orrery.Gameplay;

// Inside the namespace, so that List and Dictionary are those in the state's memory.
using Loam.ECS.Collections.LowLevel;

public struct TimersData : IComponentDisposable<TimersData>
{
    /// <summary>Ten entries, by player number.</summary>
    public MemArrayAllocator<TimerData> items;

    public void OnDispose(ref MemoryAllocator allocator) => items.DisposeWithData(ref allocator);

    public void ReplaceWith(ref MemoryAllocator allocator, in TimersData other) => items.ReplaceWithData(ref allocator, in other.items);

    public void CopyFrom(ref MemoryAllocator allocator, in TimersData other) => items.CopyFromWithData(ref allocator, in other.items);

    public struct TimerData : IComponentDisposable<TimerData>
    {
        /// <summary>Seconds.</summary>
        public Dictionary<TriggerKey, float> states;

        public void OnDispose(ref MemoryAllocator allocator) => states.Dispose(ref allocator);

        public void ReplaceWith(ref MemoryAllocator allocator, in TimerData other) => states.ReplaceWith(ref allocator, in other.states);

        public void CopyFrom(ref MemoryAllocator allocator, in TimerData other) => states.CopyFrom(ref allocator, in other.states);
    }
}
