namespace Orrery.Gameplay;

/// <summary>Restarts the perk's timer.</summary>
public struct PerkActionResetPeriodItem : IStructComponent;

public sealed class PerkResetPeriodItemSystem : PerkActionPre<PerkActionResetPeriodItem>
{
    protected override void Apply(in PerkActivateEvent happened, in PerkActionResetPeriodItem action, in Entity activation)
    {
        if (!happened.targetUnit.IsAlive() || !happened.targetUnit.Has<PerkPeriodItem>())
            return;
        int perkId = activation.Read<PerkLink>().perk.GetData()!.Read<PerkId>().perkId;
        ref var clocks = ref happened.targetUnit.Get<PerkPeriodItem>().clocks;
        for (int i = 0; i < clocks.Length; i++)
            if (clocks[i].perkId == perkId)
                clocks[i] = clocks[i] with { timeLeft = clocks[i].initialPeriod };
    }
}
