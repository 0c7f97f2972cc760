using Hollin;

namespace Loam.ECS;

public partial struct NativeQuadTree<T>
{
    /// <summary>Replaces the results with all elements inside the box, including its edges.</summary>
    public readonly void RangeQuery(in AABB2D bounds, NativeList<QuadElement<T>> results) => new QuadTreeRangeQuery(in this, in bounds, -1f, results).Run();

    /// <summary>Replaces the results with all elements that are at most <paramref name="radius"/> away from the centre of the box.</summary>
    public readonly void RangeRadiusQuery(in AABB2D bounds, float radius, NativeList<QuadElement<T>> results) =>
        new QuadTreeRangeQuery(in this, in bounds, radius * radius, results).Run();

    readonly ref struct QuadTreeRangeQuery(in NativeQuadTree<T> tree, in AABB2D bounds, float radiusSqr, NativeList<QuadElement<T>> results)
    {
        readonly NativeQuadTree<T> tree = tree;
        readonly AABB2D bounds = bounds;
        readonly bool checkRadius = radiusSqr >= 0f;

        public void Run()
        {
            results.Clear();
            RecursiveRangeQuery(in tree.bounds, parentContained: false, 1, 1);
        }

        void RecursiveRangeQuery(in AABB2D parentBounds, bool parentContained, int prevOffset, int depth)
        {
            int step = LookupTables.DepthSizeLookup[tree.maxDepth - depth + 1];
            for (int quadrant = 0; quadrant < 4; quadrant++)
            {
                int slot = prevOffset + quadrant * step;
                int count = tree.lookup[slot];
                if (count == 0)
                    continue;
                var child = GetChildBounds(in parentBounds, quadrant);
                bool contained = parentContained || bounds.Contains(in child);
                if (!contained && !bounds.Touches(in child))
                    continue;
                if (count > tree.maxLeafElements && depth < tree.maxDepth)
                    RecursiveRangeQuery(in child, contained, slot + 1, depth + 1);
                else
                    AddFromLeaf(tree.nodes[slot]);
            }
        }

        static AABB2D GetChildBounds(in AABB2D parentBounds, int quadrant)
        {
            var extents = parentBounds.extents * 0.5f;
            float x = (quadrant & 1) == 0 ? -extents.x : extents.x;
            float y = (quadrant & 2) == 0 ? extents.y : -extents.y;
            return new AABB2D(parentBounds.center + new float2(x, y), extents);
        }

        void AddFromLeaf(QuadNode leaf)
        {
            foreach (ref var element in tree.elements.AsSpan().Slice(leaf.firstChildIndex, leaf.count))
                if (checkRadius ? math.distancesq(element.pos, bounds.center) <= radiusSqr : bounds.Contains(element.pos))
                    results.Add(in element);
        }
    }
}
