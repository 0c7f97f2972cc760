using Hollin;

namespace Loam;

/// <summary>The same numbers for the same seed, on every machine. The seed is not 0.</summary>
struct SeededRandom(uint seed)
{
    uint state = Step(seed);

    /// <summary>From 0 up to, but not including, 1.</summary>
    public float Next()
    {
        const uint one = 0x3f800000;
        float drawn = BitConverter.UInt32BitsToSingle(one | state >> 9) - 1f;
        state = Step(state);
        return drawn;
    }

    public float Next(float from, float to) => Next() * (to - from) + from;

    /// <summary>x is drawn first.</summary>
    public float2 Next(float2 from, float2 to)
    {
        float x = Next(from.x, to.x);
        return new float2(x, Next(from.y, to.y));
    }

    static uint Step(uint s)
    {
        s ^= s << 13;
        s ^= s >> 17;
        return s ^ s << 5;
    }
}
