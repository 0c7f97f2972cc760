namespace Hollin.Look;

/// <summary>
/// The patches of ground that the camera sees, and what has changed on each since its light was last worked out. Most lie
/// still; fighters change the light of a few.
/// </summary>
sealed class GroundCells
{
    /// <summary>Width of a patch in units.</summary>
    public const float size = 5f;

    public struct Cell
    {
        /// <summary>Wet or dry, tall or not.</summary>
        public GroundShader.Kind kind;

        /// <summary>Changes with what the player sees there.</summary>
        public int sight;

        /// <summary>Sums of all that throws light or shadow on it: in this frame, in the one before, and when it was lit.</summary>
        public int marks,
            marksBefore,
            litMarks;

        /// <summary>Counts up when it is to be lit again; 0 at first.</summary>
        public int turn;

        /// <summary>Its light is there and has not changed.</summary>
        public bool isLit;
    }

    Cell[] cells = [];
    int left,
        low;

    public int columns { get; private set; }
    public int rows { get; private set; }
    public int count => columns * rows;

    public ref Cell this[int index] => ref cells[index];

    public (int x, int z) PlaceOf(int index) => (left + index % columns, low + index / columns);

    /// <summary>Begins anew for another piece of ground.</summary>
    /// <param name="seen">x, and z as y.</param>
    public void Cover(Rect seen)
    {
        (left, low) = (CellOf(seen.x), CellOf(seen.y));
        (columns, rows) = (CellOf(seen.xMax) - left + 1, CellOf(seen.yMax) - low + 1);
        if (cells.Length < count)
            cells = new Cell[count];
        Array.Clear(cells);
    }

    /// <summary>All must be lit anew.</summary>
    public void Forget()
    {
        foreach (ref var cell in cells.AsSpan(0, count))
            cell.isLit = false;
    }

    public void BeginMarks()
    {
        foreach (ref var cell in cells.AsSpan(0, count))
            (cell.marksBefore, cell.marks) = (cell.marks, cell.sight);
    }

    /// <summary>Something throws light or shadow there.</summary>
    /// <param name="mark">Changes whenever it looks different.</param>
    public void Mark(Rect place, int mark)
    {
        int first = Math.Max(0, CellOf(place.x) - left),
            last = Math.Min(columns - 1, CellOf(place.xMax) - left);
        for (int z = Math.Max(0, CellOf(place.y) - low); z <= Math.Min(rows - 1, CellOf(place.yMax) - low); z++)
        for (int x = first; x <= last; x++)
            cells[z * columns + x].marks += mark;
    }

    public static int CellOf(float at) => (int)MathF.Floor(at / size);
}
