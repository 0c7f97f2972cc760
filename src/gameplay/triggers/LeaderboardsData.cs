namespace Orrery.Gameplay;

// Inside the namespace, so that List and Dictionary are those in the state's memory.
using Loam.ECS.Collections.LowLevel;

public struct LeaderboardsData : IComponentDisposable<LeaderboardsData>
{
    /// <summary>Ten entries, by player number.</summary>
    public MemArrayAllocator<LeaderboardData> items;

    public void OnDispose(ref MemoryAllocator allocator) => items.DisposeWithData(ref allocator);

    public void ReplaceWith(ref MemoryAllocator allocator, in LeaderboardsData other) => items.ReplaceWithData(ref allocator, in other.items);

    public void CopyFrom(ref MemoryAllocator allocator, in LeaderboardsData other) => items.CopyFromWithData(ref allocator, in other.items);

    public struct LeaderboardData : IComponentDisposable<LeaderboardData>
    {
        public Dictionary<TriggerKey, int> states;

        public void OnDispose(ref MemoryAllocator allocator) => states.Dispose(ref allocator);

        public void ReplaceWith(ref MemoryAllocator allocator, in LeaderboardData other) => states.ReplaceWith(ref allocator, in other.states);

        public void CopyFrom(ref MemoryAllocator allocator, in LeaderboardData other) => states.CopyFrom(ref allocator, in other.states);
    }
}
