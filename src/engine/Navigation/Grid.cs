namespace Hollin.Navigation;

/// <summary>The mesh's integer coordinates: 1,024 steps per world unit, so that every corner can be converted to float exactly.</summary>
static class Grid
{
    public const int Scale = 1024;

    /// <summary>Outlines are rounded to every 16th step, so that no gap is narrower than rounding errors, which stay below 3 steps.</summary>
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

    /// <summary>Positive if p lies to the left of the line from a to b, with x to the right and z up.</summary>
    public static long Side(int2 a, int2 b, int px, int pz) => (long)(b.x - a.x) * (pz - a.y) - (long)(b.y - a.y) * (px - a.x);

    /// <summary>Values of <see cref="Side"/> up to this limit count as on the line. They are 2 to 3 steps away from it.</summary>
    public static long Tolerance(int2 a, int2 b) => 2L * (Math.Abs(b.x - a.x) + Math.Abs(b.y - a.y));
}
