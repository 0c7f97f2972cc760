namespace Orrery.Gameplay;

// Inside the namespace, so that List and Dictionary are those in the state's memory.
using Loam.ECS.Collections.LowLevel;

public struct SwitchesData : IComponentDisposable<SwitchesData>
{
    /// <summary>Ten entries, by player number.</summary>
    public MemArrayAllocator<SwitchData> items;

    public void OnDispose(ref MemoryAllocator allocator) => items.DisposeWithData(ref allocator);

    public void ReplaceWith(ref MemoryAllocator allocator, in SwitchesData other) => items.ReplaceWithData(ref allocator, in other.items);

    public void CopyFrom(ref MemoryAllocator allocator, in SwitchesData other) => items.CopyFromWithData(ref allocator, in other.items);

    public struct SwitchData : IComponentDisposable<SwitchData>
    {
        public Dictionary<TriggerKey, bool> states;

        public void OnDispose(ref MemoryAllocator allocator) => states.Dispose(ref allocator);

        public void ReplaceWith(ref MemoryAllocator allocator, in SwitchData other) => states.ReplaceWith(ref allocator, in other.states);

        public void CopyFrom(ref MemoryAllocator allocator, in SwitchData other) => states.CopyFrom(ref allocator, in other.states);
    }
}
