namespace Orrery.Gameplay;

/// <summary>Units that are hit can do nothing for a while.</summary>
public struct UnitStunningSkill : IComponentStatic
{
    public bool useChance;

    /// <summary>From 0 to 1.</summary>
    public float chance;
    public bool useAttackCounter;

    /// <summary>Only each so manieth attack; -1 for each.</summary>
    public int everyShoot;
    public DataConfig? debuff;
}

public struct UnitHasStunningSkill : ISkillMarker
{
    public Entity skill { get; set; }
}

public struct ApplyStunningSkillDebuff : IStructComponent
{
    public ConfigId<DataConfig> debuff;
}

public struct UnitStunningVisualEffect : ISkillEffect
{
    public Entity effect { get; set; }
}
