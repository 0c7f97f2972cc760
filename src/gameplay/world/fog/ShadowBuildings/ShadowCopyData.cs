namespace Orrery.Gameplay;

// Inside the namespace, so that List and Dictionary are those in the state's memory.
using Loam.ECS.Collections.LowLevel;

/// <summary>On a building: its last-seen copy for each player.</summary>
public struct ShadowCopyData : IComponentDisposable<ShadowCopyData>
{
    /// <summary>The copy for each player.</summary>
    public Dictionary<Entity, Entity> dictionary;

    public void OnDispose(ref MemoryAllocator allocator) => dictionary.Dispose(ref allocator);

    public void ReplaceWith(ref MemoryAllocator allocator, in ShadowCopyData other) => dictionary.ReplaceWith(ref allocator, in other.dictionary);

    public void CopyFrom(ref MemoryAllocator allocator, in ShadowCopyData other) => dictionary.CopyFrom(ref allocator, in other.dictionary);
}
