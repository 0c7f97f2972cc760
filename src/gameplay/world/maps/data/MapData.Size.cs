namespace Orrery.Gameplay;

public partial class MapData
{
    const int minWidth = 20;

    /// <summary>
    /// Half of the width, rounded to an even number. Cells are counted from the map's centre, so there must be the same number on both sides.
    /// </summary>
    internal int depthForWidth => math.max((int)sizeX, minWidth) / 4 * 2;

    /// <summary>Updates the depth to match the width. Must be called after a change of <see cref="sizeX"/>.</summary>
    public void OnValidate()
    {
        if (sizeY == depthForWidth)
            return;
        sizeY = depthForWidth;
        SetDirty();
    }

    /// <summary>Creates an empty map of this size.</summary>
    public void Initialize(MapSizeX sizeX, int sizeY)
    {
        (this.sizeX, this.sizeY) = (sizeX, sizeY);
        tiles = Empty((int)sizeX * sizeY);
    }

    /// <summary>Resizes the layers to the map's size.</summary>
    public void Validate()
    {
        int count = (int)sizeX * sizeY;
        if (tiles.Length != count)
        {
            if (tiles.Length == 0)
                Initialize(sizeX, sizeY);
            Array.Resize(ref tiles, count);
        }
        Fit(ref backTiles, count);
        Fit(ref frontTiles, count);
    }

    /// <summary>Returns the cell with the lowest coordinates.</summary>
    public int3 GetOffset() => GetBounds(TileMapBorder.None).position;

    public CellBox GetBounds(TileMapBorder border)
    {
        int width = (int)sizeX,
            side = width / 4;
        int left = -(width / 2),
            bottom = -(sizeY / 2);
        return border switch
        {
            TileMapBorder.Top => Box(left - side, bottom + sizeY, 2 * width, sizeY),
            TileMapBorder.Bottom => Box(left - side, bottom - sizeY, 2 * width, sizeY),
            TileMapBorder.Left => Box(left - side, bottom, side, sizeY),
            TileMapBorder.Right => Box(left + width, bottom, side, sizeY),
            TileMapBorder.Any => Box(left - side, bottom - sizeY, 2 * width, 3 * sizeY),
            _ => Box(left, bottom, width, sizeY),
        };
    }

    /// <summary>Returns the part of the box that is on the map.</summary>
    public CellBox ValidateBounds(CellBox box) => Clamp(box, GetBounds(TileMapBorder.None));

    /// <summary>Returns the part of the box that is on the map or its borders.</summary>
    public CellBox ValidateBoundsBorders(CellBox box) => Clamp(box, GetBounds(TileMapBorder.Any));

    /// <summary>Resizes the array to the number of cells in the box.</summary>
    public static void FixBounds<T>(ref T[] array, CellBox box)
    {
        if (array.Length != box.count)
            Array.Resize(ref array, box.count);
    }

    /// <summary>Sets the size of the navigation meshes to that of the map.</summary>
    public void ApplyPathfinding(Pathfinding pathfinding, float cellSize)
    {
        foreach (var graph in pathfinding.graphs ?? [])
            if (graph is NavMeshGraph mesh)
                mesh.size = new int3((int)(2f * mesh.scale.x * (int)sizeX), 1, (int)(2f * mesh.scale.z * sizeY));
    }

    static void Fit(ref int[] layer, int count)
    {
        if (layer.Length == 0)
            layer = Empty(count);
        else if (layer.Length != count)
            Array.Resize(ref layer, count);
    }

    static int[] Empty(int count)
    {
        int[] layer = new int[count];
        Array.Fill(layer, -1);
        return layer;
    }

    static CellBox Box(int x, int y, int width, int height) => new(new int3(x, y, 0), new int3(width, height, 1));

    static CellBox Clamp(CellBox box, CellBox within)
    {
        var (x, width) = Clamp(box.position.x, box.size.x, within.min.x, within.max.x);
        var (y, height) = Clamp(box.position.y, box.size.y, within.min.y, within.max.y);
        var (z, depth) = Clamp(box.position.z, box.size.z, within.min.z, within.max.z);
        return new CellBox(new int3(x, y, z), new int3(width, height, depth));
    }

    static (int position, int size) Clamp(int position, int size, int min, int max)
    {
        position = math.clamp(position, min, max);
        return (position, math.min(size, max - position));
    }
}
