namespace Orrery.Gameplay;

/// <summary>Units that are hit have less sight and range. Flyers land.</summary>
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
