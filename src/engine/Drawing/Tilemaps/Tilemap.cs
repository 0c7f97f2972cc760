namespace Hollin;

/// <summary>The tiles on the cells of a grid. Any cell can be read; by default it is empty. Works without a window.</summary>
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

    /// <summary>The layout on this object or the nearest parent with one. If there is none, a default layout with cells of one unit is used.</summary>
    public GridLayout layout => foundLayout.IsAlive() ? foundLayout : foundLayout = prop.GetInParents<GridLayout>() ?? prop.Add<GridLayout>();

    /// <summary>Number of cells with a tile.</summary>
    public int tileCount => cells.Count;

    internal Dictionary<int3, Cell> shown => cells;

    /// <summary>The smallest box that contains all tiles.</summary>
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

    /// <summary>Null clears the cell.</summary>
    public void SetTile(int3 position, Tile? tile)
    {
        var before = GetTile(position);
        if (before == tile)
            return;
        Put(position, tile);
        before?.RefreshTile(position, this);
        tile?.RefreshTile(position, this);
    }

    /// <summary>The tiles of a box: x changes fastest, then y. Empty cells are null.</summary>
    public Tile?[] GetBlock(CellBox box)
    {
        var block = new Tile?[box.count];
        int i = 0;
        foreach (var position in box.cells)
            block[i++] = GetTile(position);
        return block;
    }

    /// <summary>Sets the tiles of a box in the order of <see cref="GetBlock"/>. Each cell that depends on them is updated only once.</summary>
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

    /// <summary>Clears a box. The cost depends on the number of tiles, not on the size of the box.</summary>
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

    /// <summary>Asks the cell's tile for its look again.</summary>
    public void Refresh(int3 position)
    {
        if (!isChangingMany)
            Show(position);
        else if (isWaiting.Add(position))
            waiting.Add(position);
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
        // Updating a cell can change others, which are then updated in the same loop.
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
