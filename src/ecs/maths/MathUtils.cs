using Hollin;

namespace Loam.ECS;

/// <summary>Geometry for the simulation with bit-identical results on every machine, and some keys and hashes.</summary>
public static partial class MathUtils
{
    /// <summary>n! for n from 0 to 16, the last ones rounded.</summary>
    public static readonly float[] Factorial =
    [
        1f,
        1f,
        2f,
        6f,
        24f,
        120f,
        720f,
        5040f,
        40320f,
        362880f,
        3628800f,
        39916800f,
        479001600f,
        6227020800f,
        87178291200f,
        1307674368000f,
        20922789888000f,
    ];

    /// <summary>Whether the target is strictly inside the cone. Always true without a cone.</summary>
    /// <param name="coneAngle">The full angle in degrees.</param>
    public static bool IsTargetInCone(in float2 position, in float2 direction, in float2 target, float coneAngle)
    {
        if (coneAngle <= 0f)
            return true;
        var toTarget = target - position;
        toTarget *= 1f / toTarget.length;
        var forward = direction * (1f / direction.length);
        float cosine = VecMath.ClampCosine(math.dot(toTarget, forward));
        return coneAngle * math.degToRad * 0.5f > math.acos(cosine);
    }

    public static float3 CalculateBezier(float3 p0, float3 p1, float3 p2, float3 p3, float t)
    {
        float rest = 1f - t;
        float a = math.pow(rest, 3f);
        float b = math.pow(rest, 2f) * 3f * t;
        float c = rest * 3f * t * t;
        float d = t * t * t;
        return p0 * a + p1 * b + p2 * c + p3 * d;
    }

    /// <summary>Number of consecutive entities that a thread of a parallel loop takes at a time.</summary>
    public static int GetScheduleBatchCount(int count)
    {
        int batch = Math.Max(1, count / 64);
        return batch == 1 && count > 10 ? 2 : batch;
    }

    public static uint GetHash(string str)
    {
        uint hash = 0;
        foreach (char unit in str)
            hash = hash * 31 + unit;
        return hash;
    }

    /// <summary>All bits of the value in hexadecimal.</summary>
    public static string ToStringDec(float value) => BitConverter.DoubleToInt64Bits(value).ToString("X");

    public static long GetKey(int a1, int a2) => (long)GetKey((uint)a1, (uint)a2);

    public static ulong GetKey(uint a1, uint a2) => a1 | (ulong)a2 << 32;

    /// <summary>The second part of a key.</summary>
    public static uint GetKey1(ulong key) => (uint)(key >> 32);
}
