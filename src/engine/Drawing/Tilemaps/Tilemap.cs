namespace Hollin;

/// <summary>Tiles on the cells of a grid. Any cell may be asked for; those never set are empty. Works without a window.</summary>
public sealed class Tilemap : Scenescript
{
    internal struct Cell
    {
        public Tile? tile;
        public TileData data;
        public Sceneprop? instance;
    }

    readonly Dictionary<int3, Cell> cells = [];
    readonly List<int3> waiting = [];
    readonly HashSet<int3> isWaiting = [];
    GridLayout? foundLayout;
    bool isChangingMany;

    /// <summary>The next layout on this object or above it; one of its own, with cells of one unit, when there is none.</summary>
    public GridLayout layout => foundLayout.IsAlive() ? foundLayout : foundLayout = prop.GetInParents<GridLayout>() ?? prop.Add<GridLayout>();

    /// <summary>How many cells have a tile.</summary>
    public int tileCount => cells.Count;

    internal Dictionary<int3, Cell> shown => cells;

    /// <summary>The smallest box with all tiles.</summary>
    public CellBox bounds
    {
        get
        {
            var box = default(CellBox);
            foreach (var position in cells.Keys)
                box = box.Encapsulate(position);
            return box;
        }
    }

    public Tile? GetTile(int3 position) => cells.TryGetValue(position, out var cell) ? cell.tile : null;

    public Sprite? GetSprite(int3 position) => cells.TryGetValue(position, out var cell) ? cell.data.sprite : null;

    public Sceneprop? GetInstance(int3 position) => cells.TryGetValue(position, out var cell) ? cell.instance : null;

    public float4x4 GetTransform(int3 position) => cells.TryGetValue(position, out var cell) ? cell.data.transform : float4x4.identity;

    /// <summary>Null empties the cell.</summary>
    public void SetTile(int3 position, Tile? tile)
    {
        var before = GetTile(position);
        if (before == tile)
            return;
        Put(position, tile);
        before?.RefreshTile(position, this);
        tile?.RefreshTile(position, this);
    }

    /// <summary>The tiles of a box: x runs fastest, then y; empty cells give nothing.</summary>
    public Tile?[] GetBlock(CellBox box)
    {
        var block = new Tile?[box.count];
        int i = 0;
        foreach (var position in box.cells)
            block[i++] = GetTile(position);
        return block;
    }

    /// <summary>Fills a box in the order of <see cref="GetBlock"/>. Every cell that depends on it is shown anew once.</summary>
    public void SetBlock(CellBox box, ReadOnlySpan<Tile?> tiles)
    {
        if (tiles.Length != box.count)
            throw new ArgumentException($"A box of {box.count} cells takes as many tiles, not {tiles.Length}.");
        bool isOutermost = !isChangingMany;
        isChangingMany = true;
        int i = 0;
        foreach (var position in box.cells)
            SetTile(position, tiles[i++]);
        if (!isOutermost)
            return;
        isChangingMany = false;
        ShowWaiting();
    }

    /// <summary>Empties a box. Costs as much as there are tiles, however large the box is.</summary>
    public void Clear(CellBox box)
    {
        foreach (var position in cells.Keys.Where(box.Contains).ToArray())
            SetTile(position, null);
    }

    public void Clear()
    {
        foreach (var cell in cells.Values)
            cell.instance?.Destroy();
        cells.Clear();
    }

    /// <summary>Asks the cell's tile anew what to show.</summary>
    public void Refresh(int3 position)
    {
        if (!isChangingMany)
            Show(position);
        else if (isWaiting.Add(position))
            waiting.Add(position);
    }

    public void RefreshAll()
    {
        foreach (var position in cells.Keys.ToArray())
            Show(position);
    }

    protected internal override void OnDestroyed() => Clear();

    void Put(int3 position, Tile? tile)
    {
        if (cells.Remove(position, out var old))
            old.instance?.Destroy();
        if (tile != null)
            cells[position] = new Cell
            {
                tile = tile,
                data = new TileData { color = Color.clear },
            };
    }

    void ShowWaiting()
    {
        // Showing a cell may change others, which are then shown at once.
        for (int i = 0; i < waiting.Count; i++)
            Show(waiting[i]);
        waiting.Clear();
        isWaiting.Clear();
    }

    void Show(int3 position)
    {
        if (GetTile(position) is not { } tile)
            return;
        var data = new TileData();
        tile.GetTileData(position, this, ref data);
        var cell = cells[position];
        if (cell.data.tessform != data.tessform || cell.instance is { isDestroyed: true })
        {
            cell.instance?.Destroy();
            cell.instance = data.tessform?.Instantiate(layout.CellCenterToWorld(position), prop.rotation, prop);
        }
        cell.data = data;
        cells[position] = cell;
        tile.StartUp(position, this, cell.instance);
    }
}
