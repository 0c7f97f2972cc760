namespace Hollin.Screens;

/// <summary>A picture of any size, made of tiles. Only the visible ones exist.</summary>
sealed class Slice(Layer layer, TileStore store)
{
    readonly Dictionary<int2, Tile> tiles = [];
    readonly List<int2> removedTiles = [];

    /// <summary>Rectangles that need painting, in whole pixels.</summary>
    public readonly ChangedAreas Damaged = new(maxAreas: 32);

    public Layer Layer => layer;

    /// <summary>The area on which parts paint; everything outside is empty.</summary>
    public Rect Content;

    public void Damage(Rect pixels)
    {
        if (tiles.Count > 0)
            Damaged.Add(pixels);
    }

    /// <summary>The first and last tile that the rectangle touches.</summary>
    public static (int2 from, int2 to) TilesOf(Rect pixels) =>
        (
            new int2((int)MathF.Floor(pixels.x / Tile.Size), (int)MathF.Floor(pixels.y / Tile.Size)),
            new int2((int)MathF.Ceiling(pixels.xMax / Tile.Size) - 1, (int)MathF.Ceiling(pixels.yMax / Tile.Size) - 1)
        );

    public Tile? Find(int2 at) => tiles.GetValueOrDefault(at);

    public Tile Add(int2 at) => tiles[at] = new Tile();

    /// <summary>Removes tiles that are out of sight and have changed, or that have been out of sight for 120 frames.</summary>
    public void DropUnseen(int2 from, int2 to, int picture)
    {
        foreach (var (at, tile) in tiles)
        {
            bool isSeen = at.x >= from.x && at.x <= to.x && at.y >= from.y && at.y <= to.y;
            if (!isSeen && (picture - tile.LastSeen > 120 || IsDamaged(at)))
                removedTiles.Add(at);
        }
        foreach (var at in removedTiles)
        {
            store.Release(tiles[at]);
            tiles.Remove(at);
        }
        removedTiles.Clear();
    }

    public void Clear()
    {
        foreach (var tile in tiles.Values)
            store.Release(tile);
        tiles.Clear();
        Damaged.Clear();
    }

    bool IsDamaged(int2 at)
    {
        var area = Tile.AreaOf(at);
        foreach (var place in Damaged)
            if (place.Overlaps(area))
                return true;
        return false;
    }
}
