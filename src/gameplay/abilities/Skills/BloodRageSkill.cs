namespace Orrery.Gameplay;

/// <summary>The more wounded there are, the harder the unit strikes.</summary>
public struct BloodRageSkill : IStructComponent
{
    /// <summary>Units with at most this share of their health count as wounded.</summary>
    public float unitHealthThreshold;
    public bool triggerByAllies;
    public bool triggerByEnemies;
    public bool triggerBySelf;

    /// <summary>Factor on the damage for each of them.</summary>
    public float damageMultiplier;

    /// <summary>0 for no limit.</summary>
    public float damageMultiplierMax;
}

/// <summary>On the unit: what its rage is worth now.</summary>
public struct BloodRageSkillBuff : IStructComponent
{
    public float damageMultiplier;
}
