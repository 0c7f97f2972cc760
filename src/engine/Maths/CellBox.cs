namespace Hollin;

/// <summary>A box of cells, given by its lowest corner and its size. The upper corner isn't part of it.</summary>
public record struct CellBox(int3 position, int3 size)
{
    public readonly int3 min => position;

    /// <summary>The corner after the last cell.</summary>
    public readonly int3 max => position + size;

    public readonly int count => Math.Max(0, size.x) * Math.Max(0, size.y) * Math.Max(0, size.z);

    public readonly bool Contains(int3 cell) =>
        cell.x >= position.x && cell.y >= position.y && cell.z >= position.z && cell.x < max.x && cell.y < max.y && cell.z < max.z;

    /// <summary>The index of a cell in an array of the whole box: x changes fastest, then y.</summary>
    public readonly int IndexOf(int3 cell) => ((cell.z - position.z) * size.y + cell.y - position.y) * size.x + cell.x - position.x;

    /// <summary>All cells in the order of <see cref="IndexOf"/>.</summary>
    public readonly IEnumerable<int3> cells
    {
        get
        {
            for (int z = min.z; z < max.z; z++)
            for (int y = min.y; y < max.y; y++)
            for (int x = min.x; x < max.x; x++)
                yield return new int3(x, y, z);
        }
    }

    public readonly CellBox Encapsulate(int3 cell)
    {
        if (count == 0)
            return new CellBox(cell, int3.one);
        var lo = new int3(Math.Min(min.x, cell.x), Math.Min(min.y, cell.y), Math.Min(min.z, cell.z));
        var hi = new int3(Math.Max(max.x, cell.x + 1), Math.Max(max.y, cell.y + 1), Math.Max(max.z, cell.z + 1));
        return new CellBox(lo, hi - lo);
    }
}
