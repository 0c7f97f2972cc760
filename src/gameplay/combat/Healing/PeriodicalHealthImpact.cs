using Loam.ECS;

namespace Orrery.Gameplay.Features.Gameplay.Mechanics;

/// <summary>The unit recovers, or decays, by itself.</summary>
public struct PeriodicalHealthImpact : IStructComponent
{
    /// <summary>Share of the full health that a period takes; below 0 it heals.</summary>
    public float healthChangeRate;
    /// <summary>Seconds of a period.</summary>
    public float duration;
    /// <summary>Seconds until the period ends.</summary>
    public float timeLeft;
    /// <summary>Seconds that the unit must have been left alone.</summary>
    public float timeWithoutDamageForActivation;
}
