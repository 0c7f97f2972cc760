namespace Hollin;

/// <summary>One live particle. Code may change any of it between frames.</summary>
public struct Particle
{
    /// <summary>In the world, or in the object's space when the settings say so.</summary>
    public float3 position,
        velocity;

    /// <summary>At the start; the settings' course over life multiplies it.</summary>
    public Color color;

    /// <inheritdoc cref="color"/>
    public float size;

    public float degrees,
        spin;
    public float age,
        lifetime;
}
