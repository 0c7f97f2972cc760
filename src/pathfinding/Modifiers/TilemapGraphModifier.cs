namespace Loam.ECS.Pathfinding;

/// <summary>Changes grid nodes by the tiles that lie on them.</summary>
public sealed class TilemapGraphModifier : GraphModifierBase
{
    public struct Item
    {
        /// <summary>Null matches every cell.</summary>
        public Tile? requiredTile;

        /// <summary>The cell must also show one of the sprites in <see cref="spriteOneOf"/>.</summary>
        public bool checkSprite;
        public Sprite[] spriteOneOf;
        public int tag;
        public int penaltyDelta;
        public float heightDelta;
        public bool modifyWalkability;
        public bool walkable;
    }

    public Tilemap? tilemap { get; set; }

    /// <summary>The first matching item is applied.</summary>
    public Item[] items { get; set; } = [];

    public override void ApplyBeforeConnections(Graph graph) =>
        Change(
            graph,
            static _ => true,
            static (node, item) =>
            {
                node.tag = item.tag;
                node.height += item.heightDelta;
                node.penalty += item.penaltyDelta;
            }
        );

    public override void ApplyAfterConnections(Graph graph) =>
        Change(graph, static item => item.modifyWalkability, static (node, item) => node.walkable = item.walkable);

    void Change(Graph graph, Predicate<Item> counts, Action<Node, Item> change)
    {
        if (tilemap == null || graph.nodes == null)
            return;
        foreach (var node in graph.nodes)
        {
            var cell = tilemap.layout.WorldToCell(node.worldPosition);
            foreach (var item in items)
            {
                if (!counts(item) || !Fits(item, cell))
                    continue;
                change(node, item);
                break;
            }
        }
    }

    bool Fits(in Item item, int3 cell) =>
        (item.requiredTile == null || tilemap!.GetTile(cell) == item.requiredTile)
        && (!item.checkSprite || tilemap!.GetSprite(cell) is { } sprite && item.spriteOneOf.Contains(sprite));
}
