namespace Orrery.Gameplay;

/// <summary>Acts each time that the unit's clock runs out.</summary>
public struct PerkActivateOnPeriod : IComponentStatic;

public sealed class PerkActivateOnPeriodTickSystem : PerkOwnSystem<PerkActivateOnPeriod>
{
    Filter clocks;

    public override void OnConstruct() => clocks = Filter.Create("Filter-Perks-PerkActivateOnPeriodTickSystem").With<PerkPeriodItem>().Push();

    public override void AdvanceTickPre(in float deltaTime)
    {
        foreach (var unit in clocks)
        {
            ref var clock = ref unit.Get<PerkPeriodItem>();
            clock.timeLeft -= deltaTime;
            if (clock.timeLeft > 0f)
                continue;
            clock.timeLeft = clock.period;
            Activate(in unit);
        }
    }
}
