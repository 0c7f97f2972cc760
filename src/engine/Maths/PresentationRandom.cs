namespace Hollin;

/// <summary>Random numbers for everything that is only seen or heard. The simulation uses the generator in its state instead.</summary>
public sealed class PresentationRandom
{
    Random source = new();

    /// <summary>Restarts the sequence, for tests and for pictures that are compared.</summary>
    public void Seed(int seed) => source = new Random(seed);

    /// <summary>From 0 to below 1.</summary>
    public float value => source.NextSingle();

    /// <summary>The upper limit is excluded. Equal limits return that number.</summary>
    public int Range(int from, int below) => below <= from ? from : source.Next(from, below);

    public float Range(float from, float to) => from + (to - from) * source.NextSingle();

    public bool Chance(float probability) => source.NextSingle() < probability;

    public T Pick<T>(IReadOnlyList<T> list) => list[source.Next(list.Count)];

    /// <summary>A random point in a sphere of radius 1.</summary>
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
