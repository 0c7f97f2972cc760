namespace Orrery.Gameplay;

/// <summary>Activates the perk each time its timer ends.</summary>
public struct PerkActivateOnPeriod : IComponentStatic;

public sealed class PerkActivateOnPeriodTickSystem : PerkOwnSystem<PerkActivateOnPeriod>
{
    Filter clocks;

    public override void OnConstruct() => clocks = Filter.Create("Filter-Perks-PerkActivateOnPeriodTickSystem").With<PerkPeriodItem>().Push();

    public override void AdvanceTickPre(in float deltaTime)
    {
        foreach (var unit in clocks)
        {
            ref var clocks = ref unit.Get<PerkPeriodItem>().clocks;
            for (int i = 0; i < clocks.Length; i++)
            {
                var clock = clocks[i];
                clock.timeLeft -= deltaTime;
                bool hasRunOut = clock.timeLeft <= 0f;
                if (hasRunOut)
                    clock.timeLeft = clock.period;
                clocks[i] = clock;
                if (hasRunOut)
                    Activate(in unit, clock.perkId);
            }
        }
    }
}
