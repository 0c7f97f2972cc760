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
            RandomUtils.SetSeed(ref currentState.randomState, seed);
    }

    /// <summary>From 0 up to, but not including, 1.</summary>
    public float GetRandomValue() => RandomUtils.GetRandomValue(ref currentState!.randomState);

    /// <summary>A whole number from the first up to, but not including, the second.</summary>
    public int GetRandomRange(int from, int to) => RandomUtils.GetRandomRange(ref currentState!.randomState, from, to);

    /// <inheritdoc cref="GetRandomRange(int, int)"/>
    public float GetRandomRange(float from, float to) => RandomUtils.GetRandomRange(ref currentState!.randomState, from, to);

    public float3 GetRandomInSphere(float3 center, float maxRadius) => RandomUtils.GetRandomInSphere(ref currentState!.randomState, center, maxRadius);
}
