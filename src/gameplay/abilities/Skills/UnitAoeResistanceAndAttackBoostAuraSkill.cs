namespace Orrery.Gameplay;

/// <summary>Protects those around from splashes, and lets the own side's shots near it do more.</summary>
public struct UnitAoeResistanceAndAttackBoostAuraSkill : IComponentStatic
{
    /// <summary>False if the aura only affects the unit that has it.</summary>
    public bool applyToAllies;

    /// <summary>World units.</summary>
    public float auraRange;

    /// <summary>Share of damage that shots near the bearer gain for each unit in the aura.</summary>
    public float boostAttackPercentage;

    /// <summary>Factor on the area damage that the bearer takes.</summary>
    public float resistanceSelfDamageMultiplier;

    /// <summary>Factor on the area damage that the others in the aura take.</summary>
    public float resistanceAllyDamageMultiplier;

    /// <summary>Seconds that the resistance is shown.</summary>
    public float resistanceEffectLifetime;

    /// <summary>Seconds that the boost is shown after a unit has left the aura.</summary>
    public float boostEffectLifetime;
}

/// <summary>On the bearer.</summary>
public struct UnitHasAoeResistanceAndAttackBoostAuraSkill : ISkillMarker
{
    public Entity skill { get; set; }

    /// <summary>How many are in the aura in this tick, the bearer among them.</summary>
    public int unitsInAuraAmount;
}

/// <summary>On units that are in an aura, or were in one.</summary>
public struct UnitAoeResistanceAndAttackBoostAuras : IStructComponent
{
    /// <summary>The skill that covers the unit in this tick; of several the first one counts. A bearer has its own.</summary>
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
