namespace Orrery.Gameplay;

/// <summary>Adds a timer that activates the perk periodically.</summary>
public struct PerkActionAddPeriodItem : IStructComponent
{
    /// <summary>Seconds.</summary>
    public float period;

    /// <summary>Seconds until the first activation.</summary>
    public float initialPeriod;
}

public sealed class PerkAddPeriodItemSystem : PerkActionPre<PerkActionAddPeriodItem>
{
    protected override void Apply(in PerkActivateEvent happened, in PerkActionAddPeriodItem action, in Entity activation)
    {
        ref var clocks = ref happened.triggerEntity.Get<PerkPeriodItem>().clocks;
        int count = clocks.Length;
        if (count == StackArray10<PerkPeriodItem.Clock>.MAX_LENGTH)
            return;
        clocks[count] = new PerkPeriodItem.Clock
        {
            perkId = activation.Read<PerkLink>().perk.GetData()!.Read<PerkId>().perkId,
            timeLeft = action.initialPeriod,
            period = action.period,
            initialPeriod = action.initialPeriod,
        };
        clocks.Resize(count + 1);
    }
}
