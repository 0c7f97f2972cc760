namespace Orrery.Gameplay;

/// <summary>Slows down units that are hit.</summary>
public struct UnitSlowdownSkill : IComponentStatic
{
    /// <summary>Maximum number of effects per group on a unit. Another hit then renews the oldest one.</summary>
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
