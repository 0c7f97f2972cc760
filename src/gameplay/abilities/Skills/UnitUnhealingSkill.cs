namespace Orrery.Gameplay;

/// <summary>Units that are hit can't be healed for a while and take more damage.</summary>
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
