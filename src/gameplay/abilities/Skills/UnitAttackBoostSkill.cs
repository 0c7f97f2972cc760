namespace Orrery.Gameplay;

/// <summary>Each further shot at the same target is stronger and comes sooner.</summary>
public struct UnitAttackBoostSkill : IComponentStatic
{
    public float damageMultiplierPerAttack;

    /// <summary>0 for no limit.</summary>
    public float damageMultiplierMax;
    public float attackSpeedMultiplierPerAttack;

    /// <summary>0 for no limit.</summary>
    public float attackSpeedMultiplierMax;
}

public struct UnitHasAttackBoostSkill : ISkillMarker
{
    public Entity skill { get; set; }
}

/// <summary>On the skill: the series that runs.</summary>
public struct UnitAttackBoostSkillBuff : IStructComponent
{
    public Entity currentTarget;
    public float damageMultiplier;
    public float attackSpeedMultiplier;
}
