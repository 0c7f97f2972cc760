namespace Orrery.Gameplay;

// Inside the namespace, so that List and Dictionary are those in the state's memory.
using Loam.ECS.Collections.LowLevel;

/// <summary>How many times the card in each deck slot can still be played. Slots without an entry have no limit.</summary>
public struct CardsCount : IComponentDisposable<CardsCount>
{
    /// <summary>The count for each slot id.</summary>
    public Dictionary<int, int> unitsDeck;

    public void OnDispose(ref MemoryAllocator allocator) => unitsDeck.Dispose(ref allocator);

    public void ReplaceWith(ref MemoryAllocator allocator, in CardsCount other) => unitsDeck.ReplaceWith(ref allocator, in other.unitsDeck);

    public void CopyFrom(ref MemoryAllocator allocator, in CardsCount other) => unitsDeck.CopyFrom(ref allocator, in other.unitsDeck);
}
