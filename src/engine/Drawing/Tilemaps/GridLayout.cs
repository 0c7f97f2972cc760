namespace Hollin;

/// <summary>Converts between cells and positions. The lowest corner of cell (x, y, z) is at (x, z, y) times the cell size, in the object's space.</summary>
public sealed class GridLayout : Scenescript
{
    /// <summary>Width, depth and height of a cell in units.</summary>
    public float3 cellSize { get; set; } = float3.one;

    /// <summary>Distance between neighbouring cells.</summary>
    public float3 cellGap { get; set; }

    /// <summary>The lowest corner of the cell.</summary>
    public float3 CellToWorld(int3 cell) => prop.localToWorld.TransformPoint(CellToLocal(cell));

    /// <summary>The centre of the cell's floor.</summary>
    public float3 CellCenterToWorld(int3 cell) => prop.localToWorld.TransformPoint(CellToLocal(cell) + new float3(cellSize.x * 0.5f, 0f, cellSize.y * 0.5f));

    /// <summary>The cell that contains a point. A point on an edge belongs to the upper cell.</summary>
    public int3 WorldToCell(float3 point)
    {
        var local = prop.WorldToLocal(point);
        var step = cellSize + cellGap;
        return new int3(Floor(local.x / step.x), Floor(local.z / step.y), Floor(local.y / step.z));
    }

    float3 CellToLocal(int3 cell)
    {
        var step = cellSize + cellGap;
        return new float3(cell.x * step.x, cell.z * step.z, cell.y * step.y);
    }

    static int Floor(float value) => (int)MathF.Floor(value);
}
