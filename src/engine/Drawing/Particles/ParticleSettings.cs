namespace Hollin;

/// <summary>Where particles start, in the object's own space. They fly up (+y) from a point, a cone, a disc or a box, and outward from a ball.</summary>
public enum EmitterShape
{
    Point,
    Cone,
    Disc,
    Ball,
    Box,
}

/// <summary>So many particles at once.</summary>
public record struct ParticleBurst(float time, int count);

/// <summary>How a particle system behaves; may be shared by many.</summary>
public sealed class ParticleSettings
{
    /// <summary>Seconds for which it emits, and after which it starts over when it loops.</summary>
    public float duration = 1f;

    public bool isLooping;

    /// <summary>Plays as soon as it is there.</summary>
    public bool playsByItself = true;

    /// <summary>Particles a second.</summary>
    public float rate = 10f;

    public ParticleBurst[] bursts = [];

    /// <summary>More are not made until some are gone.</summary>
    public int most = 256;

    /// <summary>Least and most seconds that a particle lives.</summary>
    public float2 lifetime = new(1f, 1f);

    /// <summary>Least and most units a second at the start.</summary>
    public float2 speed = new(1f, 1f);

    /// <summary>Least and most units across at the start.</summary>
    public float2 size = new(1f, 1f);

    /// <summary>Least and most degrees at the start.</summary>
    public float2 angle;

    /// <summary>Least and most degrees a second.</summary>
    public float2 spin;

    /// <summary>Each particle starts with a colour from here.</summary>
    public Gradient startColor = new();

    /// <summary>Over a particle's life, times its start colour.</summary>
    public Gradient colorOverLife = new();

    /// <summary>Over a particle's life, times its start size.</summary>
    public Curve sizeOverLife = new();

    /// <summary>Units a second, each second, in the world.</summary>
    public float3 force;

    /// <summary>The part of its speed that a particle loses in a second.</summary>
    public float drag;

    public EmitterShape shape = EmitterShape.Cone;

    /// <summary>Of disc and ball, and of the cone's foot.</summary>
    public float radius = 0.5f;

    /// <summary>Between the cone's axis and its side.</summary>
    public float coneDegrees = 25f;

    public float3 boxSize = float3.one;

    /// <summary>Particles move along with the object.</summary>
    public bool isLocal;

    /// <summary>Seconds of its flight that a particle is drawn long; 0 keeps it square.</summary>
    public float stretch;

    /// <summary>1 covers what is behind, 0 only adds light to it.</summary>
    public float cover = 1f;
}
