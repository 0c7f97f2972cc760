/*
 * Blends the slopes of the four grid corners around a point into gradient noise. At finds the cell
 * and offsets, Slope hashes a corner to a direction, and Fade smooths the blend weights. No state
 * is kept between calls.
 */
namespace Hollin;

/// <summary>Smooth noise for drawing.</summary>
public static class PerlinNoise
{
    /// <summary>From 0 to 1, and 0.5 at whole numbers. The same on every machine.</summary>
    public static float At(float x, float y)
    {
        float left = MathF.Floor(x),
            bottom = MathF.Floor(y);
        // Floor, unlike a plain cast, also works left of the origin: x = -0.25 gives cell -1 and
        // fx 0.75.
        var (cellX, cellY) = ((int)left, (int)bottom);
        var (fx, fy) = (x - left, y - bottom);
        var (u, v) = (Fade(fx), Fade(fy));
        float lower = math.lerp(Slope(cellX, cellY, fx, fy), Slope(cellX + 1, cellY, fx - 1f, fy), u);
        float upper = math.lerp(Slope(cellX, cellY + 1, fx, fy - 1f), Slope(cellX + 1, cellY + 1, fx - 1f, fy - 1f), u);
        return math.saturate(0.5f + math.lerp(lower, upper, v) * 0.7f);
    }

    static float Fade(float t) => t * t * t * (t * (t * 6f - 15f) + 10f);

    // Each corner of the grid has one of eight directions.
    static float Slope(int x, int y, float fx, float fy)
    {
        uint hash = unchecked((uint)x * 374761393u + (uint)y * 668265263u);
        hash = unchecked((hash ^ hash >> 13) * 1274126177u);
        // The top three bits give 0 to 7. The factor 1.414 makes the axis directions about as long
        // as the diagonal ones.
        return (hash >> 29) switch
        {
            0 => fx + fy,
            1 => fx - fy,
            2 => -fx + fy,
            3 => -fx - fy,
            4 => fx * 1.414f,
            5 => -fx * 1.414f,
            6 => fy * 1.414f,
            _ => -fy * 1.414f,
        };
    }
}
