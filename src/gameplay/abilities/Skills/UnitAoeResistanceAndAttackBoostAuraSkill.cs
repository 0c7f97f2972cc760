namespace Orrery.Gameplay;

/// <summary>Reduces splash damage to units around the bearer, and increases the damage of allied shots that are fired there.</summary>
public struct UnitAoeResistanceAndAttackBoostAuraSkill : IComponentStatic
{
    /// <summary>False if the aura only affects the unit that has it.</summary>
    public bool applyToAllies;

    /// <summary>World units.</summary>
    public float auraRange;

    /// <summary>Additional damage of shots near the bearer for each unit in the aura, as a share.</summary>
    public float boostAttackPercentage;

    /// <summary>Factor on the area damage that the bearer takes.</summary>
    public float resistanceSelfDamageMultiplier;

    /// <summary>Factor on the area damage that other units in the aura take.</summary>
    public float resistanceAllyDamageMultiplier;

    /// <summary>Seconds for which the resistance effect is shown.</summary>
    public float resistanceEffectLifetime;

    /// <summary>Seconds for which the boost effect is shown after a unit has left the aura.</summary>
    public float boostEffectLifetime;
}

/// <summary>On the unit that has the skill.</summary>
public struct UnitHasAoeResistanceAndAttackBoostAuraSkill : ISkillMarker
{
    public Entity skill { get; set; }

    /// <summary>Number of units in the aura in this tick, including the bearer.</summary>
    public int unitsInAuraAmount;
}

/// <summary>On units that are in an aura, or were in one.</summary>
public struct UnitAoeResistanceAndAttackBoostAuras : IStructComponent
{
    /// <summary>The skill that affects the unit in this tick. If there are several, the first one counts. Units with the skill only use their own.</summary>
    public Entity aura;
}

public struct UnitAoeResistanceAuraVisualEffect : ISkillEffect
{
    public Entity effect { get; set; }
}

public struct UnitAttackBoostAuraVisualEffect : ISkillEffect
{
    public Entity effect { get; set; }
}
