namespace Hollin.Screens;

/// <summary>A picture without borders, made of tiles. Only those that somebody sees exist.</summary>
sealed class Slice(Layer layer, int index, TileStore store)
{
    readonly Dictionary<int2, Tile> tiles = [];
    readonly List<int2> leaving = [];

    public Layer Layer => layer;
    public int Index => index;

    /// <summary>Pixels that parts paint on; nothing lies outside.</summary>
    public Rect Content;

    public void Damage(Rect pixels)
    {
        if (pixels.width <= 0 || pixels.height <= 0 || tiles.Count == 0)
            return;
        var (from, to) = TilesOf(pixels.Inflate(2));
        // A long stretch of which little is kept: look at what there is.
        if ((long)(to.x - from.x + 1) * (to.y - from.y + 1) > tiles.Count)
        {
            foreach (var (at, tile) in tiles)
                if (at.x >= from.x && at.x <= to.x && at.y >= from.y && at.y <= to.y)
                    tile.IsDirty = true;
            return;
        }
        for (int y = from.y; y <= to.y; y++)
            for (int x = from.x; x <= to.x; x++)
                if (tiles.TryGetValue(new int2(x, y), out var tile))
                    tile.IsDirty = true;
    }

    /// <summary>The tiles that the rectangle touches, first and last.</summary>
    public static (int2 from, int2 to) TilesOf(Rect pixels) => (
        new int2((int)MathF.Floor(pixels.x / Tile.Size), (int)MathF.Floor(pixels.y / Tile.Size)),
        new int2((int)MathF.Ceiling(pixels.xMax / Tile.Size) - 1, (int)MathF.Ceiling(pixels.yMax / Tile.Size) - 1));

    public Tile GetTile(int2 at)
    {
        if (!tiles.TryGetValue(at, out var tile))
            tiles[at] = tile = new Tile();
        return tile;
    }

    /// <summary>Drops tiles that nobody has seen for some frames.</summary>
    public void DropUnseen(int frame)
    {
        foreach (var (at, tile) in tiles)
            if (frame - tile.LastSeen > (tile.IsDirty ? 2 : 120))
                leaving.Add(at);
        foreach (var at in leaving)
        {
            store.Release(tiles[at]);
            tiles.Remove(at);
        }
        leaving.Clear();
    }

    public void Clear()
    {
        foreach (var tile in tiles.Values)
            store.Release(tile);
        tiles.Clear();
    }
}
