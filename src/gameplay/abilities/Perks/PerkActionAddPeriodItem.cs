namespace Orrery.Gameplay;

/// <summary>Sets the unit's clock.</summary>
public struct PerkActionAddPeriodItem : IStructComponent
{
    /// <summary>Seconds.</summary>
    public float period;

    /// <summary>Seconds until the first time.</summary>
    public float initialPeriod;
}

public sealed class PerkAddPeriodItemSystem : PerkActionPre<PerkActionAddPeriodItem>
{
    protected override void Apply(in PerkActivateEvent happened, in PerkActionAddPeriodItem action, in Entity activation) =>
        happened.triggerEntity.Set(
            new PerkPeriodItem
            {
                timeLeft = action.initialPeriod,
                period = action.period,
                initialPeriod = action.initialPeriod,
            }
        );
}
