using Hollin;
using Loam.ECS;

namespace Orrery.Workshop;

/// <summary>The same numbers for the same seed, on every machine. The seed is not 0.</summary>
struct SeededRandom(uint seed)
{
    uint state = RandomUtils.Next(seed);

    /// <summary>From 0 up to, but not including, 1.</summary>
    public float Next()
    {
        float drawn = RandomUtils.ToFloat(state);
        state = RandomUtils.Next(state);
        return drawn;
    }

    public float Next(float from, float to) => Next() * (to - from) + from;

    /// <summary>x is drawn first.</summary>
    public float2 Next(float2 from, float2 to)
    {
        float x = Next(from.x, to.x);
        return new float2(x, Next(from.y, to.y));
    }
}
