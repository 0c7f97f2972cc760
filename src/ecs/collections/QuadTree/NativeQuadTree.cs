using Hollin;

namespace Loam.ECS;

public struct QuadElement<T>
    where T : unmanaged
{
    public float2 pos;
    public T element;
}

public struct QuadNode
{
    public int firstChildIndex;
    public short count;
    public bool isLeaf;
}

/// <summary>
/// Points in a fixed box. The tree is rebuilt from an array and can then be searched, also by several threads. Nodes are numbered depth first. Copies of
/// this value refer to the same tree. The creator disposes it.
/// </summary>
/// <remarks>Quadrants 0 to 3 are left top, right top, left bottom, right bottom, with y up.</remarks>
public partial struct NativeQuadTree<T> : IDisposable
    where T : unmanaged
{
    const int depthLimit = 8;

    readonly AABB2D bounds;
    readonly int maxDepth;
    readonly short maxLeafElements;
    NativeList<QuadElement<T>> elements;
    NativeList<int> codes;

    /// <summary>Number of elements in each node, including its descendants.</summary>
    SpanArray<int> lookup;
    SpanArray<QuadNode> nodes;

    /// <param name="maxDepth">8 at most.</param>
    /// <param name="maxLeafElements">A node with more elements is split, unless it is on the lowest level.</param>
    public NativeQuadTree(AABB2D bounds, NativeKind kind, int maxDepth = 6, short maxLeafElements = 16, int initialElementsCapacity = 256)
    {
        if (maxDepth > depthLimit)
            throw new InvalidOperationException($"A quad tree has at most {depthLimit} levels, not {maxDepth}.");
        this.bounds = bounds;
        this.maxDepth = maxDepth;
        this.maxLeafElements = maxLeafElements;
        elements = new NativeList<QuadElement<T>>(initialElementsCapacity, kind);
        codes = new NativeList<int>(initialElementsCapacity, kind);
        lookup = new SpanArray<int>(LookupTables.DepthSizeLookup[maxDepth + 1], kind);
        nodes = new SpanArray<QuadNode>(lookup.Length, kind);
    }

    public readonly bool isCreated => nodes.IsCreated;

    /// <summary>Replaces the content. Elements outside of the box are logged and stored at its edge.</summary>
    public readonly void ClearAndBulkInsert(ReadOnlySpan<QuadElement<T>> incoming)
    {
        Clear();
        elements.Length = incoming.Length;
        codes.Length = incoming.Length;
        var elementCodes = codes.AsSpan();
        for (int i = 0; i < incoming.Length; i++)
        {
            int code = elementCodes[i] = GetMortonCode(incoming[i].pos);
            for (int depth = 0, slot = 0; depth <= maxDepth; depth++)
            {
                lookup[slot]++;
                slot = IncrementIndex(depth, code, slot);
            }
        }

        int placed = 0;
        RecursivePrepareLeaves(1, 1, ref placed);
        for (int i = 0; i < incoming.Length; i++)
            Place(in incoming[i], elementCodes[i]);
    }

    public readonly void Clear()
    {
        lookup.AsSpan().Clear();
        nodes.AsSpan().Clear();
        elements.Length = 0;
    }

    public void Dispose()
    {
        elements.Dispose();
        codes.Dispose();
        lookup.Dispose();
        nodes.Dispose();
    }

    readonly int GetMortonCode(float2 position)
    {
        if (!bounds.Contains(position))
        {
            Log.Error("NativeQuadTree element out of bounds");
            var (min, max) = (bounds.min, bounds.max);
            position = new float2(math.clamp(position.x, min.x, max.x), math.clamp(position.y, min.y, max.y));
        }
        float cells = LookupTables.DepthLookup[maxDepth];
        int x = Cell((position.x - bounds.center.x + bounds.extents.x) * 0.5f * (cells / bounds.extents.x));
        int y = Cell((bounds.extents.y - (position.y - bounds.center.y)) * 0.5f * (cells / bounds.extents.y));
        return LookupTables.MortonLookup[x] | LookupTables.MortonLookup[y] << 1;
    }

    /// <summary>The right and bottom edges belong to the last cell, and NaN to the first one.</summary>
    readonly int Cell(float position) => position > 0f ? Math.Min((int)Math.Min(position, 256f), LookupTables.DepthLookup[maxDepth] - 1) : 0;

    readonly int IncrementIndex(int depth, int code, int slot)
    {
        int levelsBelow = Math.Max(0, maxDepth - depth);
        int quadrant = code >> (levelsBelow - 1) * 2 & 3;
        return slot + LookupTables.DepthSizeLookup[levelsBelow] * quadrant + 1;
    }

    readonly void RecursivePrepareLeaves(int prevOffset, int depth, ref int placed)
    {
        int step = LookupTables.DepthSizeLookup[maxDepth - depth + 1];
        for (int quadrant = 0; quadrant < 4; quadrant++)
        {
            int slot = prevOffset + quadrant * step;
            int count = lookup[slot];
            if (count > maxLeafElements && depth < maxDepth)
            {
                RecursivePrepareLeaves(slot + 1, depth + 1, ref placed);
            }
            else if (count != 0)
            {
                nodes[slot] = new QuadNode { firstChildIndex = placed, isLeaf = true };
                placed += count;
            }
        }
    }

    readonly void Place(in QuadElement<T> element, int code)
    {
        for (int depth = 0, slot = 0; depth <= maxDepth; depth++)
        {
            ref var node = ref nodes[slot];
            if (node.isLeaf)
            {
                elements[node.firstChildIndex + node.count++] = element;
                return;
            }
            slot = IncrementIndex(depth, code, slot);
        }
    }
}
