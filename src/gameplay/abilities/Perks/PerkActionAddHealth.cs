namespace Orrery.Gameplay;

/// <summary>The unit heals itself by a share of the damage that it does.</summary>
public struct PerkActionAddHealth : IStructComponent
{
    /// <summary>Share of the damage.</summary>
    public float rateByHealth;
}

public sealed class PerkRestoreHealthSystem : PerkActionPre<PerkActionAddHealth>
{
    protected override void Apply(in PerkActivateEvent happened, in PerkActionAddHealth action, in Entity activation)
    {
        var owner = activation.Read<PerkOwner>().owner;
        float dealt = happened.triggerEntity.Read<DamageHit>().value;
        // Healers have negative damage and don't heal themselves with it.
        if (!(dealt > 0f) || !owner.IsAlive() || !owner.Has<UnitHealthRuntime>() || UnitUtils.GetHealth(in owner) >= UnitUtils.GetMaxHealth(in owner))
            return;
        float amount = action.rateByHealth * dealt;
        foreach (ref readonly var skill in UnitSkillsFeature.GetSkills(in happened.triggerEntity.Read<DamageHit>().unit))
            if (skill.IsAlive() && skill.Has<UnitUnhealingSkillDebuff>() && skill.Read<UnitUnhealingSkillDebuff>().damageMultiplier is > 0f and var more)
            {
                amount += amount * more;
                break;
            }
        PerkTargets.AddDamage(in owner, -amount);
    }
}
