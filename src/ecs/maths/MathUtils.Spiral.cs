using Hollin;

namespace Loam.ECS;

public static partial class MathUtils
{
    /// <summary>
    /// The cells around a centre, starting with the nearest ring. The cell below the centre is always left out, and placements depend on that.
    /// </summary>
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

    /// <summary>The same cells on the horizontal plane, with a distance of <paramref name="radius"/>.</summary>
    public static float3 GetSpiralPointByIndex(float3 center, int index, float radius = 1f)
    {
        var offset = GetSpiralPointByIndex(default(int2), index);
        return new float3(center.x + offset.x * radius, center.y + 0f, center.z + offset.y * radius);
    }
}
