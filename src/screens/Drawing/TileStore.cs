namespace Hollin.Screens;

/// <summary>A square of a slice's picture.</summary>
sealed class Tile
{
    /// <summary>Pixels of a slice that a tile holds. Around them lies a border of one pixel, so that tiles show no seams when they are scaled.</summary>
    public const int Size = 126,
        WithBorder = 128;

    public int LastSeen;

    /// <summary>The texture that holds the tile; null if it is empty.</summary>
    public Texture? Page;

    public int2 Corner;

    /// <summary>The area that isn't fully transparent, in pixels from the border's corner.</summary>
    public Rect Filled;

    /// <summary>A tile's pixels in the slice, border included.</summary>
    public static Rect AreaOf(int2 at) => new(at.x * Size - 1, at.y * Size - 1, WithBorder, WithBorder);
}

/// <summary>Stores tiles in large textures, so that many of them can be drawn at once.</summary>
sealed class TileStore : IDisposable
{
    // PERF: with textures of four times this size, a software renderer needs 60 ms to create one, in the frame that opens a screen.
    const int pageSize = 1024;

    readonly List<Texture> pages = [];
    readonly Stack<(Texture page, int2 corner)> free = [];
    readonly uint[] pixels = new uint[Tile.WithBorder * Tile.WithBorder];

    /// <summary>Number of rectangles that were uploaded since the start.</summary>
    public int Uploads { get; private set; }

    /// <summary>Replaces a rectangle of a tile, given in pixels from its border's corner.</summary>
    /// <param name="picture">The painted pixels; the rectangle's corner lies at (x, y).</param>
    public void Write(Tile tile, Rect area, ReadOnlySpan<uint> picture, int pictureWidth, int x, int y)
    {
        var filled = FindFilled(area, picture, pictureWidth, x, y);
        bool coversAll = area.Union(tile.Filled) == area;
        // PERF: most rectangles of a screen are empty and needn't be copied.
        if (filled.width <= 0 && (tile.Page == null || coversAll))
        {
            Release(tile);
            return;
        }
        int width = (int)area.width,
            height = (int)area.height;
        // The memory still holds the pixels of another tile.
        bool isNew = tile.Page == null && width * height < pixels.Length;
        if (isNew)
            pixels.AsSpan().Clear();
        var (step, start) = isNew ? (Tile.WithBorder, (int)area.y * Tile.WithBorder + (int)area.x) : (width, 0);
        for (int row = 0; row < height; row++)
            picture.Slice((y + row) * pictureWidth + x, width).CopyTo(pixels.AsSpan(start + row * step));
        if (tile.Page == null)
            (tile.Page, tile.Corner) = Take();
        tile.Filled = coversAll ? filled : tile.Filled.Union(filled);
        if (isNew)
            tile.Page.Write<uint>(tile.Corner.x, tile.Corner.y, Tile.WithBorder, Tile.WithBorder, pixels);
        else
            tile.Page.Write<uint>(tile.Corner.x + (int)area.x, tile.Corner.y + (int)area.y, width, height, pixels.AsSpan(0, width * height));
        Uploads++;
    }

    static Rect FindFilled(Rect area, ReadOnlySpan<uint> picture, int pictureWidth, int x, int y)
    {
        int width = (int)area.width,
            top = -1,
            bottom = 0,
            left = width,
            right = 0;
        for (int row = 0; row < (int)area.height; row++)
        {
            var source = picture.Slice((y + row) * pictureWidth + x, width);
            int first = source.IndexOfAnyExcept(0u);
            if (first < 0)
                continue;
            top = top < 0 ? row : top;
            bottom = row + 1;
            left = Math.Min(left, first);
            right = Math.Max(right, source.LastIndexOfAnyExcept(0u) + 1);
        }
        return top < 0 ? default : new Rect(area.x + left, area.y + top, right - left, bottom - top);
    }

    public void Release(Tile tile)
    {
        if (tile.Page != null)
            free.Push((tile.Page, tile.Corner));
        (tile.Page, tile.Filled) = (null, default);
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
