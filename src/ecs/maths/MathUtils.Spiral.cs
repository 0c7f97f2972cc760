using Hollin;

namespace Loam.ECS;

public static partial class MathUtils
{
    /// <summary>Cells around a centre, nearest ring first. The cell below the centre never comes up; placements depend on that.</summary>
    public static int2 GetSpiralPointByIndex(int2 center, int index)
    {
        if (index == 0)
            return center;
        int n = index + 1;
        int innerRing = (int)MathF.Floor((MathF.Sqrt(n) - 1f) * 0.5f);
        int ring = innerRing + 1;
        int step = n - (8 * ring * innerRing >> 1);
        step %= 8 * ring;
        int side = (int)MathF.Floor(step / ((float)ring + ring));
        int along = step % (2 * ring);
        var offset = side switch
        {
            0 => new int2(step - ring, -ring),
            1 => new int2(ring, along - ring),
            2 => new int2(ring - along, ring),
            3 => new int2(-ring, ring - along),
            _ => default,
        };
        return center + offset;
    }

    /// <summary>The same cells in the horizontal plane, <paramref name="radius"/> apart.</summary>
    public static float3 GetSpiralPointByIndex(float3 center, int index, float radius = 1f)
    {
        var offset = GetSpiralPointByIndex(default(int2), index);
        return new float3(center.x + offset.x * radius, center.y + 0f, center.z + offset.y * radius);
    }
}
