namespace Orrery.Gameplay;

// Inside the namespace, so that List and Dictionary are those in the state's memory.
using Loam.ECS.Collections.LowLevel;

/// <summary>Deaths and kills within a location, by player number.</summary>
public struct LocationPlayerData : IComponentDisposable<LocationPlayerData>
{
    public MemArrayAllocator<UnitData> deaths;
    public MemArrayAllocator<UnitData> kills;

    public void OnDispose(ref MemoryAllocator allocator)
    {
        deaths.DisposeWithData(ref allocator);
        kills.DisposeWithData(ref allocator);
    }

    public void ReplaceWith(ref MemoryAllocator allocator, in LocationPlayerData other)
    {
        deaths.ReplaceWithData(ref allocator, in other.deaths);
        kills.ReplaceWithData(ref allocator, in other.kills);
    }

    public void CopyFrom(ref MemoryAllocator allocator, in LocationPlayerData other)
    {
        deaths.CopyFromWithData(ref allocator, in other.deaths);
        kills.CopyFromWithData(ref allocator, in other.kills);
    }

    public struct UnitData : IComponentDisposable<UnitData>
    {
        /// <summary>Number of units by type.</summary>
        public Dictionary<int, int> counts;

        public void OnDispose(ref MemoryAllocator allocator) => counts.Dispose(ref allocator);

        public void ReplaceWith(ref MemoryAllocator allocator, in UnitData other) => counts.ReplaceWith(ref allocator, in other.counts);

        public void CopyFrom(ref MemoryAllocator allocator, in UnitData other) => counts.CopyFrom(ref allocator, in other.counts);
    }
}
