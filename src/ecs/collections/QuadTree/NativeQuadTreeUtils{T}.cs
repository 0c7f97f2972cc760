using Hollin;

namespace Loam.ECS;

/// <summary>
/// One tree for each type of element, shared by the whole process: made with the map, given its elements at the start of a tick,
/// then searched by systems, on the tick's own thread. It is no part of the state; the next tick after a rollback fills it anew.
/// </summary>
public static class NativeQuadTreeUtils<T>
    where T : unmanaged
{
    static NativeQuadTree<T> tempTree;

    /// <summary>What the tree will be made of when somebody asks. Nobody does so in most ticks.</summary>
    static QuadElement<T>[] waiting = [];
    static bool isWaiting;

    /// <summary>How many elements the tree holds.</summary>
    public static int itemsCount { get; private set; }

    public static void Construct(in AABB2D mapSize)
    {
        Dispose();
        tempTree = new NativeQuadTree<T>(mapSize, NativeKind.Persistent, maxDepth: 4, maxLeafElements: 16, initialElementsCapacity: 256);
    }

    /// <param name="mapSize">Not used: the box stays the one of <see cref="Construct"/>.</param>
    public static void PrepareTick(in AABB2D mapSize, ReadOnlySpan<QuadElement<T>> items, int itemsCount)
    {
        ThrowIfDisposed();
        if (itemsCount > items.Length)
        {
            Log.Warning($"ClearAndBulkInsert: {itemsCount} > {items.Length}");
            itemsCount = items.Length;
        }
        if (waiting.Length < itemsCount)
            waiting = new QuadElement<T>[itemsCount * 2];
        items[..itemsCount].CopyTo(waiting);
        isWaiting = true;
        NativeQuadTreeUtils<T>.itemsCount = itemsCount;
    }

    /// <summary>Replaces the results by all elements at most <paramref name="radius"/> away.</summary>
    public static void GetResults(in float2 position, float radius, NativeList<QuadElement<T>> results)
    {
        ThrowIfDisposed();
        if (isWaiting)
            tempTree.ClearAndBulkInsert(waiting.AsSpan(0, itemsCount));
        isWaiting = false;
        tempTree.RangeRadiusQuery(new AABB2D(position, new float2(radius)), radius, results);
    }

    public static void EndTick() { }

    public static void Dispose()
    {
        tempTree.Dispose();
        isWaiting = false;
    }

    static void ThrowIfDisposed()
    {
        if (!tempTree.isCreated)
            throw new InvalidOperationException("Temp tree collection has been disposed");
    }
}
