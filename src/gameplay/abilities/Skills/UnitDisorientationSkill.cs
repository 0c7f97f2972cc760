namespace Orrery.Gameplay;

/// <summary>Reduces the sight and attack range of units that are hit. Flyers also have to land.</summary>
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
