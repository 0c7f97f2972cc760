using Hollin;

namespace Loam.ECS;

/// <summary>The shared tree of entities. Searches skip entities that were removed since it was filled.</summary>
public static class NativeQuadTreeUtils
{
    /// <inheritdoc cref="NativeQuadTreeUtils{T}.Construct"/>
    public static void Construct(in AABB2D mapSize) => NativeQuadTreeUtils<Entity>.Construct(mapSize);

    /// <inheritdoc cref="NativeQuadTreeUtils{T}.PrepareTick"/>
    public static void PrepareTick(in AABB2D mapSize, ReadOnlySpan<QuadElement<Entity>> items, int itemsCount) =>
        NativeQuadTreeUtils<Entity>.PrepareTick(mapSize, items, itemsCount);

    /// <summary>
    /// Replaces the results with all living entities that are at most <paramref name="radius"/> away. Their order is the same on every peer, so callers
    /// can use it to decide ties.
    /// </summary>
    public static void GetResults(in float2 position, float radius, NativeList<QuadElement<Entity>> results) =>
        GetResults(Worlds.current.currentState!.storage, position, radius, results);

    /// <inheritdoc cref="GetResults(in float2, float, NativeList{QuadElement{Entity}})"/>
    public static void GetResults(FiltersArchetypeStorage storage, in float2 position, float radius, NativeList<QuadElement<Entity>> results)
    {
        NativeQuadTreeUtils<Entity>.GetResults(position, radius, results);
        for (int i = results.Length - 1; i >= 0; i--)
        {
            var entity = results[i].element;
            if (!storage.IsAlive(entity.id, entity.generation))
                results.RemoveAtSwapBack(i);
        }
    }

    public static void EndTick() => NativeQuadTreeUtils<Entity>.EndTick();

    public static void Dispose() => NativeQuadTreeUtils<Entity>.Dispose();
}
