namespace Orrery.Gameplay;

/// <summary>Increases the unit's damage with the number of wounded units.</summary>
public struct BloodRageSkill : IStructComponent
{
    /// <summary>Units with at most this share of their health count as wounded.</summary>
    public float unitHealthThreshold;
    public bool triggerByAllies;
    public bool triggerByEnemies;
    public bool triggerBySelf;

    /// <summary>Factor on the damage for each wounded unit.</summary>
    public float damageMultiplier;

    /// <summary>0 for no limit.</summary>
    public float damageMultiplierMax;
}

/// <summary>On the unit: the current effect of the skill.</summary>
public struct BloodRageSkillBuff : IStructComponent
{
    public float damageMultiplier;
}
