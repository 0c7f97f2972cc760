using Hollin;

namespace Loam.ECS;

/// <summary>
/// Particles aren't part of the simulated state. If a view is created late, or again after a rollback, its effects are started according to its age.
/// </summary>
public struct ParticleSimulationSettings()
{
    public enum SimulationType : byte
    {
        /// <summary>The effect immediately jumps to its current state.</summary>
        RestoreHard = 0,

        /// <summary>The effect restarts and plays faster until it has caught up.</summary>
        RestoreSoft = 1,

        /// <summary>The effect restarts at normal speed.</summary>
        NoRestore = 2,

        /// <summary>The effect isn't changed.</summary>
        Disabled = 3,
    }

    public SimulationType simulationType = SimulationType.RestoreSoft;

    /// <summary>Up to this age in seconds, an effect doesn't have to catch up.</summary>
    public float minSimulationTime = 0.2f;

    /// <summary>An effect that would catch up in less than this many seconds is almost over and isn't shown.</summary>
    public float minEndingTime = 0.1f;

    /// <summary>The share of its remaining time in which an effect catches up.</summary>
    public float halfEnding = 0.5f;
}

/// <summary>An effect, and how far it has caught up.</summary>
struct ParticleSimulationItem(ParticleSystem particleSystem)
{
    float simulateToTime;

    /// <summary>From 0 to 1.</summary>
    float progress;

    /// <summary>In real seconds; 0 if the effect doesn't have to catch up.</summary>
    float catchUpDuration;

    public void SimulateParticles(float time, uint seed, in ParticleSimulationSettings settings)
    {
        if (settings.simulationType == ParticleSimulationSettings.SimulationType.Disabled || !particleSystem.IsAlive())
            return;
        catchUpDuration = 0f;
        particleSystem.Stop();
        particleSystem.Clear();
        particleSystem.hasAutomaticSeed = false;
        particleSystem.seed = seed;
        if (settings.simulationType == ParticleSimulationSettings.SimulationType.NoRestore)
            time = 0f;
        if (settings.simulationType != ParticleSimulationSettings.SimulationType.RestoreSoft || time <= settings.minSimulationTime)
        {
            particleSystem.Simulate(time);
            return;
        }
        float ending = settings.halfEnding * (particleSystem.duration / particleSystem.simulationSpeed - time);
        if (ending <= settings.minEndingTime)
            return;
        particleSystem.Simulate(ending + time);
        if (particleSystem.liveCount > 0)
        {
            progress = 0f;
            catchUpDuration = ending;
            simulateToTime = ending + time;
        }
        particleSystem.Simulate(0f);
    }

    public void Update(float deltaTime)
    {
        if (catchUpDuration <= 0f || !particleSystem.IsAlive())
            return;
        progress += deltaTime / catchUpDuration;
        if (progress <= 1f)
            particleSystem.Simulate(progress * simulateToTime);
        else
            catchUpDuration = 0f;
    }
}

/// <summary>The effects of a view.</summary>
public sealed class ParticleSystemSimulation
{
    public ParticleSimulationSettings settings = new();

    ParticleSimulationItem[] particleItems = [];

    public bool hasElements => particleItems.Length > 0;

    /// <summary>Collects the particle systems of the object and its children. Those that are attached to another one are played with it.</summary>
    public void Collect(Sceneprop root)
    {
        var found = new List<ParticleSystem>();
        root.CollectInChildren(found);
        found.RemoveAll(static system => system.prop.parent?.GetInParents<ParticleSystem>() != null);
        particleItems = [.. found.Select(static system => new ParticleSimulationItem(system))];
    }

    /// <param name="time">Age of the view in seconds.</param>
    public void SimulateParticles(float time, uint seed)
    {
        for (int i = 0; i < particleItems.Length; i++)
            particleItems[i].SimulateParticles(time, seed, settings);
    }

    public void Update(float deltaTime)
    {
        for (int i = 0; i < particleItems.Length; i++)
            particleItems[i].Update(deltaTime);
    }

    public override string ToString() => $"Particle Systems Count: {particleItems.Length}";
}
