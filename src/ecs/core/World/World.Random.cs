using Hollin;

namespace Loam.ECS;

// Random numbers of the simulation. How many are drawn, and in which order, is part of a battle's behaviour.
public sealed partial class World
{
    uint seed;

    public uint GetSeed() => seed;

    public void SetSeed(uint seed)
    {
        this.seed = seed;
        if (currentState != null)
            currentState.randomState = Step(seed);
    }

    /// <summary>From 0 up to, but not including, 1.</summary>
    public float GetRandomValue() => ToFloat(Draw());

    /// <summary>A whole number from the first up to, but not including, the second.</summary>
    public int GetRandomRange(int from, int to) => from + (int)((ulong)Draw() * (uint)(to - from) >> 32);

    /// <inheritdoc cref="GetRandomRange(int, int)"/>
    public float GetRandomRange(float from, float to)
    {
        float span = to - from;
        float part = span * ToFloat(Draw());
        return part + from;
    }

    public float3 GetRandomInSphere(float3 center, float maxRadius)
    {
        uint x1 = Step(currentState!.randomState), x2 = Step(x1), x3 = Step(x2), x4 = Step(x3);
        currentState.randomState = x4;
        float x = ToFloat(x1), y = ToFloat(x2), z = ToFloat(x3);
        var direction = new float3(x + x - 1f, y + y - 1f, z + z - 1f);
        float toUnit = 1f / math.sqrt(direction.x * direction.x + direction.y * direction.y + direction.z * direction.z);
        float radius = (maxRadius + maxRadius) * ToFloat(x4) - maxRadius;
        return center + direction * toUnit * radius;
    }

    uint Draw()
    {
        uint drawn = Step(currentState!.randomState);
        currentState.randomState = Step(drawn);
        return drawn;
    }

    static uint Step(uint x)
    {
        x ^= x << 13;
        x ^= x >> 17;
        return x ^ x << 5;
    }

    static float ToFloat(uint x) => BitConverter.UInt32BitsToSingle(0x3F800000 | x >> 9) - 1f;
}
