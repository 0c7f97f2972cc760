namespace Orrery.Gameplay;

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

public struct UnitUnhealingVisualEffect : ISkillEffect
{
    public Entity effect { get; set; }
}
