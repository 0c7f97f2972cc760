namespace Hollin;

/// <summary>A living particle. Other code can change it between frames.</summary>
public struct Particle
{
    /// <summary>In world space, or in the object's space if the settings say so.</summary>
    public float3 position,
        velocity;

    /// <summary>The initial colour. It is multiplied by the settings' gradient over the particle's life.</summary>
    public Color color;

    /// <inheritdoc cref="color"/>
    public float size;

    public float degrees,
        spin;
    public float age,
        lifetime;
}
