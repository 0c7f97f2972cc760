namespace Orrery.Gameplay;

public struct PerkActionApplyPoisonDamage : IStructComponent
{
    public TargetFilterType filterType;

    /// <summary>Damage per second, as a share of full health.</summary>
    public float ratePerSecond;

    /// <summary>Seconds.</summary>
    public float duration;

    /// <summary>Seconds from one damage to the next.</summary>
    public float tickRate;

    /// <summary>A unit with this many poisons doesn't get another one; 0 for ten.</summary>
    public int maxStackLength;
}

public sealed class ApplyPoisonDamageSystem : PerkActionPre<PerkActionApplyPoisonDamage>
{
    protected override void Apply(in PerkActivateEvent happened, in PerkActionApplyPoisonDamage action, in Entity activation)
    {
        var target = happened.targetUnit;
        if (!target.IsAlive() || !PerkTargets.Accepts(in target, action.filterType))
            return;
        ref var poisons = ref target.Get<PoisonEffect>().items;
        int count = poisons.Length;
        if (count >= StackArray10<PoisonEffect.Item>.MAX_LENGTH || action.maxStackLength != 0 && count >= action.maxStackLength)
            return;
        poisons[count] = new PoisonEffect.Item
        {
            ratePerSecond = action.ratePerSecond,
            remainingTime = action.duration,
            tickRate = action.tickRate,
        };
        poisons.Resize(count + 1);
    }
}
