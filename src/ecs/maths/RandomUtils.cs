using Hollin;

namespace Loam.ECS;

/// <summary>
/// Generates random numbers from a seed that the caller stores, usually in the simulated state. The number of draws and their order affect the simulation.
/// </summary>
public static class RandomUtils
{
    /// <summary>With seed 0, only lower limits are returned.</summary>
    public static void SetSeed(ref uint state, uint seed) => state = Next(seed);

    /// <summary>From 0 to below 1.</summary>
    public static float GetRandomValue(ref uint state)
    {
        uint x = Next(state);
        state = Next(x);
        return ToFloat(x);
    }

    /// <param name="to">Excluded.</param>
    public static int GetRandomRange(ref uint state, int from, int to)
    {
        uint x = Next(state);
        state = Next(x);
        return from + (int)((ulong)x * (uint)(to - from) >> 32);
    }

    /// <param name="to">Excluded.</param>
    public static float GetRandomRange(ref uint state, float from, float to)
    {
        uint x = Next(state);
        state = Next(x);
        return (to - from) * ToFloat(x) + from;
    }

    public static float3 GetRandomInSphere(ref uint state, float3 center, float maxRadius)
    {
        uint x1 = Next(state);
        uint x2 = Next(x1);
        uint x3 = Next(x2);
        state = Next(x3);
        var direction = new float3(ToSigned(x1), ToSigned(x2), ToSigned(x3));
        float distance = (maxRadius + maxRadius) * ToFloat(state) - maxRadius;
        return center + direction * (1f / direction.length) * distance;
    }

    /// <summary>The next state of the generator.</summary>
    public static uint Next(uint x)
    {
        x ^= x << 13;
        x ^= x >> 17;
        return x ^ x << 5;
    }

    /// <summary>From 0 to below 1.</summary>
    public static float ToFloat(uint x) => BitConverter.UInt32BitsToSingle(0x3F800000 | x >> 9) - 1f;

    static float ToSigned(uint x)
    {
        float value = ToFloat(x);
        return value + value - 1f;
    }
}
