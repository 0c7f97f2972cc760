namespace Orrery.Gameplay;

// Inside the namespace, so that List and Dictionary are those in the state's memory.
using Loam.ECS.Collections.LowLevel;

/// <summary>The units and buildings that map triggers have locked for a player.</summary>
public struct PlayerBuildRestrictions : IComponentDisposable<PlayerBuildRestrictions>
{
    public List<UnitType> list;
    public List<int> groups;
    public bool lockAny;

    public void OnDispose(ref MemoryAllocator allocator)
    {
        list.Dispose(ref allocator);
        groups.Dispose(ref allocator);
    }

    public void ReplaceWith(ref MemoryAllocator allocator, in PlayerBuildRestrictions other)
    {
        list.ReplaceWith(ref allocator, in other.list);
        groups.ReplaceWith(ref allocator, in other.groups);
        lockAny = other.lockAny;
    }

    public void CopyFrom(ref MemoryAllocator allocator, in PlayerBuildRestrictions other)
    {
        list.CopyFrom(ref allocator, in other.list);
        groups.CopyFrom(ref allocator, in other.groups);
        lockAny = other.lockAny;
    }
}
