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

public struct UnitDisorientationVisualEffect : ISkillEffect
{
    public Entity effect { get; set; }
}
