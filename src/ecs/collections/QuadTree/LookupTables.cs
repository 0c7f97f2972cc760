namespace Loam.ECS;

public static class LookupTables
{
    /// <summary>Each byte with a zero bit inserted before each of its bits.</summary>
    public static readonly ushort[] MortonLookup = MakeMortonLookup();

    /// <summary>Number of nodes in a complete tree, by its number of levels.</summary>
    public static readonly int[] DepthSizeLookup = [0, 1, 5, 21, 85, 341, 1365, 5461, 21845, 87381];

    /// <summary>Cells along each axis, by depth.</summary>
    public static readonly int[] DepthLookup = [0, 2, 4, 8, 16, 32, 64, 128, 256];

    static ushort[] MakeMortonLookup()
    {
        var table = new ushort[256];
        for (int i = 0; i < table.Length; i++)
        for (int bit = 0; bit < 8; bit++)
            table[i] |= (ushort)((i >> bit & 1) << 2 * bit);
        return table;
    }
}
