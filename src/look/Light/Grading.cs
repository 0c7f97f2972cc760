namespace Hollin.Look;

/// <summary>Tints the whole picture of a battle, see <see cref="BattlePicture.Add(Grading)"/>.</summary>
public sealed class Grading(Color color)
{
    /// <summary>What white becomes at full strength.</summary>
    public Color color { get; } = color;

    /// <summary>From 0 to 1.</summary>
    public float strength { get; set; }

    internal float3 factors => math.lerp(new float3(1f), new float3(color.r, color.g, color.b), strength);
}
