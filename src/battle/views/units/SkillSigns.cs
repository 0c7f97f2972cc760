using Hollin.Look;

namespace Orrery.Views;

/// <summary>
/// Shows what skills and perks do to a unit. Only the most important sign is shown over its head; the others only show their part on the ground.
/// </summary>
public sealed class SkillSigns
{
    // A unit that teleports is stretched upwards for this time before it disappears.
    const float secondsToVanish = 0.3f;

    float poisoned,
        slowed,
        boosted,
        raging,
        sought,
        aura,
        away;

    /// <summary>The unit has teleported, and has not arrived yet.</summary>
    public bool isAway => away > secondsToVanish;

    public void Initialize() => poisoned = slowed = boosted = raging = sought = aura = away = 0f;

    /// <summary>Whether a lasting sign is hidden because the unit has a more important one.</summary>
    public static bool IsCovered(string sign, in Entity unit) =>
        sign switch
        {
            "disoriented" => unit.Has<IsUnitStunned>(),
            "unhealing" => unit.Has<IsUnitStunned>() || unit.Has<IsUnitDisoriented>(),
            _ => false,
        };

    public void Apply(in Entity unit, Figure figure, float deltaTime)
    {
        var picture = BattleStage.instance.picture;
        if (LastingEffects.Lasts(unit.Read<PoisonEffect>().items.Length > 0, ref poisoned, deltaTime))
            picture.Show("poisoned", figure, poisoned);
        if (!unit.Has<UnitSkillsRoot>())
            return;
        bool isSlow = false,
            isSought = false,
            isJumping = false;
        foreach (ref readonly var skill in UnitSkillsFeature.GetSkills(in unit))
        {
            isSlow |= skill.Has<UnitSlowdownSkillDebuff>();
            isSought |= skill.Has<BloodSeekSkillDebuff>();
            isJumping |= skill.Has<UnitTeleportSkillWaitRuntime>();
        }
        bool hasSign = unit.Has<IsUnitStunned>() || unit.Has<IsUnitDisoriented>() || unit.Read<UnitUnhealingVisualEffect>().effect.IsAlive();
        LastingEffects.Lasts(isJumping, ref away, deltaTime);
        if (LastingEffects.Lasts(isSlow, ref slowed, deltaTime))
            picture.Show("slowed", figure, slowed, groundOnly: hasSign);
        if (LastingEffects.Lasts(IsBoosted(in unit), ref boosted, deltaTime))
            picture.Show("boosted", figure, boosted, groundOnly: hasSign || isSlow);
        if (LastingEffects.Lasts(unit.Read<BloodRageSkillBuff>().damageMultiplier > 1f && unit.Has<CurrentAttackData>(), ref raging, deltaTime))
            picture.Show("raging", figure, raging);
        if (LastingEffects.Lasts(isSought, ref sought, deltaTime))
            picture.Show("sought", figure, sought);
        if (LastingEffects.Lasts(unit.Has<UnitHasAoeResistanceAndAttackBoostAuraSkill>(), ref aura, deltaTime))
            picture.Show("aura", figure, aura);
        if (aura > 0f && figure.isSelected)
            picture.Show("aura-reach", figure, aura);
    }

    /// <summary>True from the second shot on at the same target.</summary>
    static bool IsBoosted(in Entity unit) =>
        UnitSkillsFeature.TryGetMarked<UnitHasAttackBoostSkill>(in unit, out var skill)
        && skill.Read<UnitAttackBoostSkillBuff>() is { damageMultiplier: > 1f } series
        && series.currentTarget.IsAlive();
}
