using Hollin;

namespace Loam.ECS;

/// <summary>
/// One tree for each element type, shared by the whole process. It is created with the map, filled at the start of a tick, and then searched by systems on
/// the thread of that tick. It isn't part of the state: after a rollback, the next tick fills it again.
/// </summary>
public static class NativeQuadTreeUtils<T>
    where T : unmanaged
{
    static NativeQuadTree<T> tempTree;

    /// <summary>The elements for the tree. It is only built if there is a search, which is rare.</summary>
    static QuadElement<T>[] waiting = [];
    static bool isWaiting;

    /// <summary>Number of elements in the tree.</summary>
    public static int itemsCount { get; private set; }

    public static void Construct(in AABB2D mapSize)
    {
        Dispose();
        tempTree = new NativeQuadTree<T>(mapSize, NativeKind.Persistent, maxDepth: 4, maxLeafElements: 16, initialElementsCapacity: 256);
    }

    /// <param name="mapSize">Not used. The tree keeps the size that was given to <see cref="Construct"/>.</param>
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

    /// <summary>Replaces the results with all elements that are at most <paramref name="radius"/> away.</summary>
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
