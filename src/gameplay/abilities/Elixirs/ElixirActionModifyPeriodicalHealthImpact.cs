namespace Orrery.Gameplay;

public struct ElixirActionModifyPeriodicalHealthImpact : IStructComponent
{
    /// <summary>Share of full health that the unit loses each time. Negative values heal.</summary>
    public float impactRate;

    /// <summary>Seconds between two changes of health.</summary>
    public float impactDuration;

    /// <summary>The effect only starts after this many seconds without damage.</summary>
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
