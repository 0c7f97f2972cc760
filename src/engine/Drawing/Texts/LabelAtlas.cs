namespace Hollin;

/// <summary>Stores painted texts next to each other in large textures. Slots have only a few different sizes, so that a free one fits the next text.</summary>
sealed class LabelAtlas(IPainting painting) : IDisposable
{
    const int pageSize = 1024,
        widthStep = 32,
        gap = 1;

    /// <summary>An area of a page. <see cref="size"/> is the room for its text.</summary>
    public readonly record struct Slot(Texture page, int x, int y, int2 size);

    sealed class Page(Texture texture)
    {
        public readonly Texture texture = texture;
        public int nextRow;
    }

    static readonly int[] rowHeights = [16, 20, 24, 32, 40, 48, 64, 96, 128, 192, 256, 512];

    readonly List<Page> pages = [];
    readonly Dictionary<int2, Stack<Slot>> free = [];
    readonly Dictionary<int, (Page page, int x, int y)> openRows = [];
    IPaintSurface? surface;

    /// <summary>Reserves a slot for a text of this size in pixels. Texts larger than a page are cut off.</summary>
    public Slot Take(int width, int height)
    {
        var size = new int2(Math.Min(pageSize, (width + widthStep - 1) / widthStep * widthStep), RowFor(height));
        if (free.TryGetValue(size, out var given) && given.TryPop(out var slot))
            return slot;
        if (!openRows.TryGetValue(size.y, out var row) || row.x + size.x > pageSize)
            row = OpenRow(size.y);
        openRows[size.y] = (row.page, row.x + size.x, row.y);
        return new Slot(row.page.texture, row.x, row.y, size);
    }

    public void Release(in Slot slot)
    {
        if (!free.TryGetValue(slot.size, out var given))
            free[slot.size] = given = new Stack<Slot>();
        given.Push(slot);
    }

    /// <summary>Paints a text into its slot. The last column and row stay empty, so that neighbours aren't visible at the edge.</summary>
    public void Paint(in Slot slot, TextBlock block, TextStyle style, float pixelsPerUnit, float margin, int2 used)
    {
        surface ??= painting.CreateSurface(pageSize, rowHeights[^1]);
        var painter = surface.Begin(int2.zero, pixelsPerUnit, used.x, used.y);
        block.Paint(painter, new float2(margin, margin), style);
        slot.page.Write(slot.x, slot.y, used.x, used.y, surface.Pixels);
    }

    /// <summary>The size in pixels that a text needs.</summary>
    public static int2 PixelsFor(float2 size, float pixelsPerUnit, float margin)
    {
        int width = (int)MathF.Ceiling((size.x + margin * 2f) * pixelsPerUnit) + gap,
            height = (int)MathF.Ceiling((size.y + margin * 2f) * pixelsPerUnit) + gap;
        return new int2(Math.Min(pageSize, width), Math.Min(rowHeights[^1], height));
    }

    public void Dispose()
    {
        foreach (var page in pages)
            page.texture.Dispose();
        pages.Clear();
        surface?.Dispose();
    }

    static int RowFor(int height)
    {
        foreach (int row in rowHeights)
            if (row >= height)
                return row;
        return rowHeights[^1];
    }

    (Page page, int x, int y) OpenRow(int height)
    {
        var page = pages.Count > 0 ? pages[^1] : null;
        if (page == null || page.nextRow + height > pageSize)
        {
            page = new Page(new Texture(pageSize, pageSize, name: "texts"));
            pages.Add(page);
        }
        page.nextRow += height;
        return (page, 0, page.nextRow - height);
    }
}
