namespace Hollin;

/// <summary>Chance for what is only seen or heard. The simulation draws from its state's generator and never from here.</summary>
public sealed class PresentationRandom
{
    Random source = new();

    /// <summary>The same numbers again from here on: for tests and for pictures to compare.</summary>
    public void Seed(int seed) => source = new Random(seed);

    /// <summary>From 0 to below 1.</summary>
    public float value => source.NextSingle();

    /// <summary>The upper end is left out; equal ends give that number.</summary>
    public int Range(int from, int below) => below <= from ? from : source.Next(from, below);

    public float Range(float from, float to) => from + (to - from) * source.NextSingle();

    public bool Chance(float probability) => source.NextSingle() < probability;

    public T Pick<T>(IReadOnlyList<T> list) => list[source.Next(list.Count)];

    /// <summary>Evenly spread over a disc of radius 1.</summary>
    public float2 InCircle()
    {
        float angle = Range(0f, 2f * math.PI),
            radius = math.sqrt(value);
        return new float2(math.cos(angle) * radius, math.sin(angle) * radius);
    }

    /// <summary>Evenly spread over a ball of radius 1.</summary>
    public float3 InSphere()
    {
        while (true)
        {
            var point = new float3(Range(-1f, 1f), Range(-1f, 1f), Range(-1f, 1f));
            if (point.lengthSquared <= 1f)
                return point;
        }
    }
}
