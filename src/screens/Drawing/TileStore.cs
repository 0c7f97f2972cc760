namespace Hollin.Screens;

/// <summary>A square of a slice's picture.</summary>
sealed class Tile
{
    /// <summary>Pixels of a slice that a tile holds. Around them lies a border of one pixel, so that tiles show no seams when they are scaled.</summary>
    public const int Size = 126, WithBorder = 128;

    public bool IsDirty = true;
    public int LastSeen;

    /// <summary>Where it lies in the GPU's memory; nothing when it is empty.</summary>
    public Texture? Page;

    public int2 Corner;

    /// <summary>The part that is not transparent, from the tile's corner.</summary>
    public Rect Filled;
}

/// <summary>Room for tiles in large textures, so that many of them are drawn at once.</summary>
sealed class TileStore : IDisposable
{
    const int pageSize = 2048;

    readonly List<Texture> pages = [];
    readonly Stack<(Texture page, int2 corner)> free = [];
    readonly uint[] pixels = new uint[Tile.WithBorder * Tile.WithBorder];

    /// <summary>Tiles that were painted since the start.</summary>
    public int Uploads { get; private set; }

    /// <summary>Takes the tile's pixels out of a larger picture.</summary>
    public void Fill(Tile tile, ReadOnlySpan<uint> picture, int pictureWidth, int x, int y)
    {
        tile.IsDirty = false;
        int top = -1, bottom = 0, left = Tile.WithBorder, right = 0;
        for (int row = 0; row < Tile.WithBorder; row++)
        {
            var source = picture.Slice((y + row) * pictureWidth + x, Tile.WithBorder);
            source.CopyTo(pixels.AsSpan(row * Tile.WithBorder));
            int first = source.IndexOfAnyExcept(0u);
            if (first < 0)
                continue;
            top = top < 0 ? row : top;
            bottom = row + 1;
            left = Math.Min(left, first);
            right = Math.Max(right, source.LastIndexOfAnyExcept(0u) + 1);
        }
        tile.Filled = Rect.FromEdges(Math.Max(left, 1) - 1, Math.Max(top, 1) - 1, Math.Min(right, Tile.Size + 1) - 1, Math.Min(bottom, Tile.Size + 1) - 1);
        if (top < 0 || tile.Filled.width <= 0 || tile.Filled.height <= 0)
        {
            Release(tile);
            return;
        }
        if (tile.Page == null)
            (tile.Page, tile.Corner) = Take();
        tile.Page.Write<uint>(tile.Corner.x, tile.Corner.y, Tile.WithBorder, Tile.WithBorder, pixels);
        Uploads++;
    }

    public void Release(Tile tile)
    {
        if (tile.Page != null)
            free.Push((tile.Page, tile.Corner));
        tile.Page = null;
    }

    public void Dispose()
    {
        foreach (var page in pages)
            page.Dispose();
        pages.Clear();
        free.Clear();
    }

    (Texture, int2) Take()
    {
        if (free.TryPop(out var place))
            return place;
        var page = new Texture(pageSize, pageSize, name: "interface");
        pages.Add(page);
        for (int y = pageSize - Tile.WithBorder; y >= 0; y -= Tile.WithBorder)
            for (int x = pageSize - Tile.WithBorder; x >= 0; x -= Tile.WithBorder)
                free.Push((page, new int2(x, y)));
        return free.Pop();
    }
}
