using Hollin.Navigation;

namespace Loam.ECS.Pathfinding;

/// <summary>Turns tiles into obstacles, or into ground of another area.</summary>
public sealed class NavMeshTilemapAddObstaclesGraphModifier : GraphModifierBase
{
    public struct Item
    {
        /// <summary>Null matches empty cells.</summary>
        public Tile? requiredTile;

        /// <summary>Area of that ground; <see cref="NavMeshSource.NotWalkable"/> creates obstacles.</summary>
        public int tag;

        public float height;

        /// <summary>Uses <see cref="size"/> instead of the cell's width and depth.</summary>
        public bool customSize;
        public float2 size;
    }

    static readonly object noTile = new();

    public Tilemap? tilemap { get; set; }
    public Item[] items { get; set; } = [];

    /// <summary>The cells to check.</summary>
    public CellBox bounds { get; set; }

    public override void ApplyBeforeConnections(Graph graph)
    {
        if (graph is not NavMeshGraph navMesh || tilemap == null)
            return;
        var boxesByTag = new Dictionary<int, List<Bounds>>();
        CollectBoxes(navMesh, tilemap, boxesByTag);
        foreach (var (tag, boxes) in boxesByTag)
        {
            int before = boxes.Count;
            BoundsCompressor.CompressBounds(boxes, 0.05f);
            Logger.Log($"Obstacles bounds compress from {before} to {boxes.Count}");
            foreach (var box in boxes)
                navMesh.AddBuildSource(MakeSource(tilemap, box, tag));
        }
    }

    void CollectBoxes(NavMeshGraph graph, Tilemap tilemap, Dictionary<int, List<Bounds>> boxesByTag)
    {
        var itemByTile = new Dictionary<object, Item>(ReferenceEqualityComparer.Instance);
        foreach (var item in items)
            itemByTile.Add(item.requiredTile ?? noTile, item);
        var layout = tilemap.layout;
        var graphBox = new Bounds(graph.graphCenter, new float3(graph.size.x, graph.size.y, graph.size.z) * 0.5f);
        foreach (var cell in bounds.cells)
        {
            var center = layout.CellCenterToWorld(cell) - layout.cellGap;
            if (!graphBox.Contains(center) || !itemByTile.TryGetValue(tilemap.GetTile(cell) ?? noTile, out var item))
                continue;
            if (!boxesByTag.TryGetValue(item.tag, out var boxes))
                boxesByTag.Add(item.tag, boxes = []);
            var ground = item.customSize ? item.size : new float2(layout.cellSize.x, layout.cellSize.y);
            boxes.Add(new Bounds(Swap(center), new float3(ground.x, ground.y, item.height) * 0.5f));
            graph.minHeight = Math.Min(graph.minHeight, item.height);
            graph.maxHeight = Math.Max(graph.maxHeight, item.height);
        }
    }

    // Boxes lie in the tilemap's own axes until here: x and y along the cells, z upwards.
    static NavMeshSource MakeSource(Tilemap tilemap, in Bounds box, int area)
    {
        var center = Swap(box.center);
        var tilemapPlace = tilemap.prop.localToWorld;
        var scale = new float3(tilemapPlace.c0.xyz.length, tilemapPlace.c1.xyz.length, tilemapPlace.c2.xyz.length);
        var transform = float4x4.Trs(center, tilemap.prop.rotation, scale);
        var orientation = new float4x4(new float4(1, 0, 0, 0), new float4(0, 0, 1, 0), new float4(0, 1, 0, 0), new float4(0, 0, 0, 1));
        return new NavMeshSource
        {
            shape = NavMeshShape.Box,
            area = area,
            size = box.size,
            transform = transform * orientation * tilemap.GetTransform(tilemap.layout.WorldToCell(center)),
        };
    }

    static float3 Swap(float3 v) => new(v.x, v.z, v.y);
}
