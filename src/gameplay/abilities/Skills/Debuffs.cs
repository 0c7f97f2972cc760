using Loam.ECS;

namespace Orrery.Gameplay;

// Each of these skills names what its shots leave behind. A shot carries it along, and whoever is hit gets it as a skill of
// its own that ends by itself. Durations must be above 0: without a time some of them never end.

/// <summary>Whoever is hit sees and reaches less far; flyers come down.</summary>
public struct UnitDisorientationSkill : IComponentStatic
{
    public DataConfig? debuff;
}

public struct UnitHasDisorientationSkill : ISkillMarker
{
    public Entity skill { get; set; }
}

public struct ApplyDisorientationSkillDebuff : IStructComponent
{
    public ConfigId<DataConfig> debuff;
}

public struct UnitDisorientationSkillDebuff : IStructComponent
{
    /// <summary>Seconds.</summary>
    public float duration;

    /// <summary>Factor on the ranges of fire and sight.</summary>
    public float divider;
}

public struct UnitDisorientationVisualEffect : ISkillEffect
{
    public Entity effect { get; set; }
}

/// <summary>Whoever is hit can do nothing for a while.</summary>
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

public struct UnitStunningSkillDebuff : IStructComponent
{
    /// <summary>Least seconds.</summary>
    public float effectTimeFrom;

    /// <summary>Most seconds.</summary>
    public float effectTimeTo;
}

/// <summary>In templates of those who can be stunned. They must be able to move and to attack: both come back afterwards.</summary>
public struct IsStunningAffect : IStructComponent;

public struct UnitStunningVisualEffect : ISkillEffect
{
    public Entity effect { get; set; }
}

/// <summary>Whoever is hit walks more slowly.</summary>
public struct UnitSlowdownSkill : IComponentStatic
{
    /// <summary>How many of one group add up on a victim; a further hit renews the oldest.</summary>
    public int maxSimultaneouslyEffects;
    public DataConfig? debuff;
}

public struct UnitHasSlowdownSkill : ISkillMarker
{
    public Entity skill { get; set; }
}

public struct ApplySlowdownSkillDebuff : IStructComponent
{
    public int maxSimultaneouslyEffects;
    public ConfigId<DataConfig> debuff;
}

public struct UnitSlowdownSkillDebuff : IStructComponent
{
    public int groupId;

    /// <summary>Seconds.</summary>
    public float duration;
    public float speedSlowdownMultiplier;
}

/// <summary>Whoever is hit cannot be healed for a while, and suffers more.</summary>
public struct UnitUnhealingSkill : IComponentStatic
{
    public DataConfig? debuff;
}

public struct UnitHasUnhealingSkill : ISkillMarker
{
    public Entity skill { get; set; }
}

public struct ApplyUnhealingSkillDebuff : IStructComponent
{
    public ConfigId<DataConfig> debuff;
}

public struct UnitUnhealingSkillDebuff : IStructComponent
{
    /// <summary>Seconds.</summary>
    public float duration;

    /// <summary>Share of damage that comes on top.</summary>
    public float damageMultiplier;
}

public struct UnitUnhealingVisualEffect : ISkillEffect
{
    public Entity effect { get; set; }
}
