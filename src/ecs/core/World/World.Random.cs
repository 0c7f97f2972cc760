using Hollin;

namespace Loam.ECS;

// Random numbers of the simulation. The number of draws and their order affect the battle.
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

    /// <summary>From 0 to below 1.</summary>
    public float GetRandomValue() => RandomUtils.GetRandomValue(ref currentState!.randomState);

    /// <summary>An integer from the first value to below the second.</summary>
    public int GetRandomRange(int from, int to) => RandomUtils.GetRandomRange(ref currentState!.randomState, from, to);

    /// <inheritdoc cref="GetRandomRange(int, int)"/>
    public float GetRandomRange(float from, float to) => RandomUtils.GetRandomRange(ref currentState!.randomState, from, to);

    public float3 GetRandomInSphere(float3 center, float maxRadius) => RandomUtils.GetRandomInSphere(ref currentState!.randomState, center, maxRadius);
}
