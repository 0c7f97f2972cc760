namespace Hollin.Look;

/// <summary>Random numbers that belong to a place. The ground's shader has the same formulas.</summary>
static class Noise
{
    /// <summary>0 to below 1.</summary>
    public static float Hash(int x, int y)
    {
        uint h = unchecked((uint)(x * 374761393 + y * 668265263));
        h = unchecked((h ^ h >> 13) * 1274126177u);
        return ((h ^ h >> 16) & 0xFFFFFF) / 16777216f;
    }

    /// <summary>Smooth, 0 to 1, with a new value every unit.</summary>
    public static float Smooth(float x, float y)
    {
        int left = (int)MathF.Floor(x),
            low = (int)MathF.Floor(y);
        float u = x - left,
            v = y - low;
        u = u * u * (3f - 2f * u);
        v = v * v * (3f - 2f * v);
        return math.lerp(math.lerp(Hash(left, low), Hash(left + 1, low), u), math.lerp(Hash(left, low + 1), Hash(left + 1, low + 1), u), v);
    }
}
