namespace Hollin.Look;

/// <summary>Light for figures that pose, as on cards and on the main screen.</summary>
public sealed class StudioLight
{
    /// <summary>Towards the lamp.</summary>
    public float3 direction = new(-0.55f, 0.72f, -0.42f);

    public HourLight light;
}
