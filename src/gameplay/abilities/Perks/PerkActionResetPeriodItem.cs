namespace Orrery.Gameplay;

/// <summary>Starts the clock of the target anew.</summary>
public struct PerkActionResetPeriodItem : IStructComponent;

public sealed class PerkResetPeriodItemSystem : PerkActionPre<PerkActionResetPeriodItem>
{
    protected override void Apply(in PerkActivateEvent happened, in PerkActionResetPeriodItem action, in Entity activation)
    {
        if (!happened.targetUnit.IsAlive() || !happened.targetUnit.Has<PerkPeriodItem>())
            return;
        ref var clock = ref happened.targetUnit.Get<PerkPeriodItem>();
        clock.timeLeft = clock.initialPeriod;
    }
}
