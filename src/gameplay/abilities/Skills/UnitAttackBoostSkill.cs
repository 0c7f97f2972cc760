namespace Orrery.Gameplay;

/// <summary>Repeated shots at the same target do more damage and follow faster.</summary>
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

/// <summary>On the skill: the current series of shots at the same target.</summary>
public struct UnitAttackBoostSkillBuff : IStructComponent
{
    public Entity currentTarget;
    public float damageMultiplier;
    public float attackSpeedMultiplier;
}
