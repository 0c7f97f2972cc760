namespace Hollin.Navigation;

/// <summary>The integer coordinates of the mesh: 1,024 steps a world unit, so that every corner is exact as a float too.</summary>
static class Grid
{
    public const int Scale = 1024;

    /// <summary>Outlines lie on every 16th step. No gap is then thinner than rounding errors, which stay below 3 steps.</summary>
    public const int Coarse = 16;
    const int Limit = 2048 * Scale;

    public static int Snap(double steps)
    {
        double cell = Math.Floor(steps / Coarse + 0.5);
        return cell > Limit / Coarse ? Limit
            : cell >= -Limit / Coarse ? (int)cell * Coarse
            : -Limit;
    }

    public static float ToWorld(int steps) => steps * (1f / Scale);

    /// <summary>Above 0 when p lies to the left of the line from a to b, seen with x to the right and z up.</summary>
    public static long Side(int2 a, int2 b, int px, int pz) => (long)(b.x - a.x) * (pz - a.y) - (long)(b.y - a.y) * (px - a.x);

    /// <summary>Values of <see cref="Side"/> up to this count as on the line: 2 to 3 steps away from it.</summary>
    public static long Tolerance(int2 a, int2 b) => 2L * (Math.Abs(b.x - a.x) + Math.Abs(b.y - a.y));
}
