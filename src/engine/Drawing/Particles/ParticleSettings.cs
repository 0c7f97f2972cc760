namespace Hollin;

/// <summary>Where particles start, in the object's own space. They fly upwards (+y) from a point, a cone, a disc or a box, and outwards from a ball.</summary>
public enum EmitterShape
{
    Point,
    Cone,
    Disc,
    Ball,
    Box,
}

/// <summary>Emits several particles at once.</summary>
public record struct ParticleBurst(float time, int count);

/// <summary>Settings of a particle system. Several systems can share them.</summary>
public sealed class ParticleSettings
{
    /// <summary>Seconds for which particles are emitted. After that, a loop restarts.</summary>
    public float duration = 1f;

    public bool isLooping;

    /// <summary>Starts automatically.</summary>
    public bool playsByItself = true;

    /// <summary>Particles per second.</summary>
    public float rate = 10f;

    public ParticleBurst[] bursts = [];

    /// <summary>Maximum number of living particles.</summary>
    public int maxParticles = 256;

    /// <summary>Minimum and maximum lifetime in seconds.</summary>
    public float2 lifetime = new(1f, 1f);

    /// <summary>Minimum and maximum initial speed in units per second.</summary>
    public float2 speed = new(1f, 1f);

    /// <summary>Minimum and maximum initial size in units.</summary>
    public float2 size = new(1f, 1f);

    /// <summary>Minimum and maximum initial angle in degrees.</summary>
    public float2 angle;

    /// <summary>Minimum and maximum rotation in degrees per second.</summary>
    public float2 spin;

    /// <summary>Each particle starts with a random colour of this gradient.</summary>
    public Gradient startColor = new();

    /// <summary>Colour over the particle's life, multiplied by its initial one.</summary>
    public Gradient colorOverLife = new();

    /// <summary>Size over the particle's life, multiplied by its initial one.</summary>
    public Curve sizeOverLife = new();

    /// <summary>Acceleration in world space, in units per second squared.</summary>
    public float3 force;

    /// <summary>The share of its speed that a particle loses per second.</summary>
    public float drag;

    public EmitterShape shape = EmitterShape.Cone;

    /// <summary>Radius of the disc, the ball or the cone's base.</summary>
    public float radius = 0.5f;

    /// <summary>Angle between the cone's axis and its side.</summary>
    public float coneDegrees = 25f;

    public float3 boxSize = float3.one;

    /// <summary>Particles move with the object.</summary>
    public bool isLocal;

    /// <summary>Particles are stretched by the distance that they fly in this many seconds; 0 keeps them square.</summary>
    public float stretch;

    /// <summary>1 covers the background, 0 only adds light to it.</summary>
    public float cover = 1f;
}
