namespace Hollin;

/// <summary>
/// Draws many small pictures that appear, fly and fade. The same seed gives the same particles at any frame rate. Child objects with particle systems are
/// played, stopped and cleared together with it.
/// </summary>
public sealed partial class ParticleSystem : Renderer
{
    // Length of a simulation step in seconds. The frame rate only affects the last, incomplete one.
    const float step = 1f / 60f;

    static uint lastSeed;

    Particle[] particles = new Particle[16];
    uint random;
    float pendingSeconds,
        pendingParticles;
    int nextBurst;

    public ParticleSettings settings { get; set; } = new();

    /// <summary>Null for a soft disc.</summary>
    public Sprite? sprite { get; set; }

    /// <summary>Uses a new seed for each start. False keeps <see cref="seed"/>.</summary>
    public bool hasAutomaticSeed { get; set; } = true;

    public uint seed { get; set; } = 1;

    /// <summary>1 is normal speed.</summary>
    public float simulationSpeed { get; set; } = 1f;

    public bool isEmitting { get; private set; }

    /// <summary>Seconds since the start, or since the last loop.</summary>
    public float time { get; private set; }

    public float duration => settings.duration;
    public int liveCount { get; private set; }

    /// <summary>All living particles, in no fixed order. Valid until particles are added or removed.</summary>
    public Span<Particle> live => particles.AsSpan(0, liveCount);

    /// <summary>True while it emits or has living particles.</summary>
    public bool isAlive => isEmitting || liveCount > 0;

    public void Play(bool withChildren = true)
    {
        if (!isEmitting && liveCount == 0)
            Restart();
        isEmitting = true;
        if (withChildren)
            ForChildren(static child => child.Play(withChildren: false));
    }

    /// <summary>Stops emitting. Existing particles stay until their end.</summary>
    public void Stop(bool withChildren = true)
    {
        isEmitting = false;
        if (withChildren)
            ForChildren(static child => child.Stop(withChildren: false));
    }

    /// <summary>Removes all particles.</summary>
    public void Clear(bool withChildren = true)
    {
        liveCount = 0;
        if (withChildren)
            ForChildren(static child => child.Clear(withChildren: false));
    }

    /// <summary>Restarts the system and jumps to this time.</summary>
    public void Simulate(float seconds, bool withChildren = true)
    {
        liveCount = 0;
        Restart();
        isEmitting = true;
        Advance(seconds);
        if (!withChildren)
            return;
        foreach (var child in ChildSystems())
            child.Simulate(seconds, withChildren: false);
    }

    /// <summary>Emits this many particles at once, even if the system isn't playing.</summary>
    public void Emit(int count)
    {
        if (random == 0)
            Restart();
        for (int i = 0; i < count; i++)
            SpawnParticle();
    }

    protected internal override void OnEnabled()
    {
        base.OnEnabled();
        if (settings.playsByItself)
            Play(withChildren: false);
    }

    protected internal override void OnUpdate(float delta)
    {
        if (isAlive)
            Advance(delta * simulationSpeed);
    }

    void Restart()
    {
        if (hasAutomaticSeed)
            seed = unchecked(++lastSeed * 2654435761u) | 1u;
        random = seed == 0 ? 1u : seed;
        time = pendingSeconds = pendingParticles = 0f;
        nextBurst = 0;
    }

    void Advance(float seconds)
    {
        pendingSeconds += seconds;
        // The small tolerance prevents rounding errors of the frame times from delaying a step.
        for (; pendingSeconds >= step - 1e-5f; pendingSeconds -= step)
            Step();
    }

    void Step()
    {
        Age();
        if (!isEmitting)
            return;
        time += step;
        for (; nextBurst < settings.bursts.Length && settings.bursts[nextBurst].time < time; nextBurst++)
            Emit(settings.bursts[nextBurst].count);
        pendingParticles += settings.rate * step;
        for (; pendingParticles >= 1f; pendingParticles--)
            SpawnParticle();
        if (time < settings.duration)
            return;
        time -= settings.duration;
        nextBurst = 0;
        isEmitting = settings.isLooping;
    }

    void Age()
    {
        float kept = MathF.Max(0f, 1f - settings.drag * step);
        var push = settings.force * step;
        for (int i = liveCount - 1; i >= 0; i--)
        {
            ref var particle = ref particles[i];
            particle.age += step;
            if (particle.age >= particle.lifetime)
            {
                particle = particles[--liveCount];
                continue;
            }
            particle.velocity = particle.velocity * kept + push;
            particle.position += particle.velocity * step;
            particle.degrees += particle.spin * step;
        }
    }

    void ForChildren(Action<ParticleSystem> action)
    {
        foreach (var child in ChildSystems())
            action(child);
    }

    List<ParticleSystem> ChildSystems()
    {
        var found = new List<ParticleSystem>();
        prop.CollectInChildren(found);
        found.Remove(this);
        return found;
    }
}
