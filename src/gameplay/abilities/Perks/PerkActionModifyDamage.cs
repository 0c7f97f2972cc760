namespace Orrery.Gameplay;

/// <summary>Changes the damage of a hit, with a certain probability.</summary>
public struct PerkActionModifyDamage : IStructComponent
{
    public TargetFilterType filterType;
    public ModifyDamageRateType rateType;
    public float rate;

    /// <summary>From 0 to 1.</summary>
    public float probability;

    /// <summary>The rate applies once for each such share of health that the attacker has lost.</summary>
    public float stepPercent;
}

[Flags]
public enum TargetFilterType : byte
{
    None,
    OnlyForBuildings,
    OnlyUnarmored,
    OnlyUnits = 4,
}

[Flags]
public enum ModifyDamageRateType : byte
{
    None,
    ByDamage,
    ByTargetMaxHealth,
    ByTargetMissingHealthPercentage = 4,
}

public sealed class PerkModifyDamageSystem : PerkActionPre<PerkActionModifyDamage>
{
    const float secondsOfShaking = 0.5f;

    protected override void Apply(in PerkActivateEvent happened, in PerkActionModifyDamage action, in Entity activation)
    {
        // The random number is always taken, and before the other checks.
        if (!happened.targetUnit.IsAlive() || world.GetRandomValue() > action.probability || !happened.triggerEntity.Has<DamageHit>())
            return;
        ref var hit = ref happened.triggerEntity.Get<DamageHit>();
        // Perks don't increase the damage of reflected bullets.
        if ((action.rate >= 1f || action.rateType == ModifyDamageRateType.ByTargetMaxHealth) && hit.bullet.IsAlive() && hit.bullet.Has<IsBulletReflected>())
            return;
        float addition = 0f,
            multiplier = 1f;
        if (Accepts(in happened.targetUnit, action.filterType))
        {
            if ((action.rateType & ModifyDamageRateType.ByTargetMaxHealth) != 0 && happened.targetUnit.Has<UnitHealthMaxRuntime>())
                addition = action.rate * UnitUtils.GetMaxHealth(in happened.targetUnit);
            multiplier = ((action.rateType & ModifyDamageRateType.ByDamage) != 0 ? action.rate : 1f) * GetStep(in hit.unitSource, in action);
        }
        float old = hit.value;
        hit.value = multiplier * (addition + old);
        if (old != 0f)
            hit.critVisualSizeAddition = math.clamp(hit.value / old - 1f, -0.5f, 1f);
    }

    static bool Accepts(in Entity target, TargetFilterType filter)
    {
        bool isBuilding = target.Has<IsBuilding>();
        if ((filter & TargetFilterType.OnlyForBuildings) != 0 && isBuilding)
            target.Set(new ForcedShaking { timeLeft = secondsOfShaking });
        return PerkTargets.Accepts(in target, filter);
    }

    /// <summary>Returns a factor that increases with the attacker's lost health.</summary>
    static float GetStep(in Entity attacker, in PerkActionModifyDamage action)
    {
        if (
            (action.rateType & ModifyDamageRateType.ByTargetMissingHealthPercentage) == 0
            || action.stepPercent <= 0f
            || !attacker.IsAlive()
            || !attacker.Has<UnitHealthRuntime>()
        )
            return 1f;
        float max = UnitUtils.GetMaxHealth(in attacker);
        float missing = max > 0f ? (max - UnitUtils.GetHealth(in attacker)) / max : 0f;
        return action.rate * (int)(missing / action.stepPercent) + 1f;
    }
}
