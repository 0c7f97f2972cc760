namespace Orrery.Gameplay;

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

public struct UnitDisorientationVisualEffect : ISkillEffect
{
    public Entity effect { get; set; }
}
