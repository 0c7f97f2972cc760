namespace Hollin.Look;

/// <summary>
/// The visible patches of ground, and what has changed on each since its light was last calculated. Most are still; fighters change the light of a
/// few.
/// </summary>
sealed class GroundCells
{
    /// <summary>Width of a patch in units.</summary>
    public const float size = 5f;

    public struct Cell
    {
        /// <summary>Whether the patch is wet, and whether tall things stand on it.</summary>
        public GroundShader.Kind kind;

        /// <summary>Changes with what the player sees there.</summary>
        public int sight;

        /// <summary>Checksums of all lights and shadows on it: in this frame, the previous one, and when it was lit.</summary>
        public int marks,
            marksBefore,
            litMarks;

        /// <summary>Increases when its light is due; 0 at first.</summary>
        public int turn;

        /// <summary>Its light is calculated and up to date.</summary>
        public bool isLit;

        /// <summary>Something lies over the ground: in this frame, and in the one before.</summary>
        public bool isCovered,
            wasCovered;
    }

    Cell[] cells = [];
    int left,
        low;

    public int columns { get; private set; }
    public int rows { get; private set; }
    public int count => columns * rows;

    public ref Cell this[int index] => ref cells[index];

    public (int x, int z) PlaceOf(int index) => (left + index % columns, low + index / columns);

    /// <summary>Resets all patches for another area.</summary>
    /// <param name="seen">x, and z as y.</param>
    public void Begin(Rect seen)
    {
        (left, low) = (CellOf(seen.x), CellOf(seen.y));
        (columns, rows) = (CellOf(seen.xMax) - left + 1, CellOf(seen.yMax) - low + 1);
        if (cells.Length < count)
            cells = new Cell[count];
        Array.Clear(cells);
    }

    /// <summary>Marks all patches as unlit.</summary>
    public void ClearLight()
    {
        foreach (ref var cell in cells.AsSpan(0, count))
            cell.isLit = false;
    }

    public void BeginMarks()
    {
        foreach (ref var cell in cells.AsSpan(0, count))
            (cell.marksBefore, cell.marks, cell.wasCovered, cell.isCovered) = (cell.marks, cell.sight, cell.isCovered, false);
    }

    /// <summary>Adds a light or shadow there.</summary>
    /// <param name="mark">A number that changes whenever the light or shadow looks different.</param>
    public void Mark(Rect area, int mark)
    {
        var (first, last) = CellsOf(area);
        for (int z = first.y; z <= last.y; z++)
        for (int x = first.x; x <= last.x; x++)
            cells[z * columns + x].marks += mark;
    }

    /// <summary>Marks the patches over which something is drawn.</summary>
    public void Cover(Rect area)
    {
        var (first, last) = CellsOf(area);
        for (int z = first.y; z <= last.y; z++)
        for (int x = first.x; x <= last.x; x++)
            cells[z * columns + x].isCovered = true;
    }

    public static int CellOf(float at) => (int)MathF.Floor(at / size);

    (int2 first, int2 last) CellsOf(Rect area) =>
        (
            new int2(Math.Max(0, CellOf(area.x) - left), Math.Max(0, CellOf(area.y) - low)),
            new int2(Math.Min(columns - 1, CellOf(area.xMax) - left), Math.Min(rows - 1, CellOf(area.yMax) - low))
        );
}
