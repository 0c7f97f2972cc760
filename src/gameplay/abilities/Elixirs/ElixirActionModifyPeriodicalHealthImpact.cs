namespace Orrery.Gameplay;

public struct ElixirActionModifyPeriodicalHealthImpact : IStructComponent
{
    /// <summary>Share of full health each time; below 0 heals.</summary>
    public float impactRate;

    /// <summary>Seconds from one time to the next.</summary>
    public float impactDuration;

    /// <summary>Seconds without a hit before it begins.</summary>
    public float timeWithoutDamageForActivation;
}

public sealed class ElixirModifyPeriodicalHealthImpactSystem : ElixirTickSystem<ElixirActionModifyPeriodicalHealthImpact>
{
    protected override void Apply(in Entity trigger, in ElixirActionModifyPeriodicalHealthImpact action) =>
        trigger.Set(
            new PeriodicalHealthImpact
            {
                healthChangeRate = action.impactRate,
                duration = action.impactDuration,
                timeLeft = action.impactDuration,
                timeWithoutDamageForActivation = action.timeWithoutDamageForActivation,
            }
        );
}
