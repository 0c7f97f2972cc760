namespace Orrery.Gameplay;

/// <summary>Units that are hit walk more slowly.</summary>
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
