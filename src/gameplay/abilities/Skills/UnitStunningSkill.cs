namespace Orrery.Gameplay;

/// <summary>Stuns units that are hit: they can't move or attack for a while.</summary>
public struct UnitStunningSkill : IComponentStatic
{
    public bool useChance;

    /// <summary>From 0 to 1.</summary>
    public float chance;
    public bool useAttackCounter;

    /// <summary>Only every n-th attack stuns; -1 for every attack.</summary>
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
