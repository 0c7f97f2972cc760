namespace Orrery.Gameplay;

/// <summary>The unit's team sees wounded enemies anywhere on the map.</summary>
public struct BloodSeekSkill : IStructComponent
{
    /// <summary>Units with at most this share of their health count as wounded.</summary>
    public float unitHealthThreshold;
    public DataConfig? debuff;
}

/// <summary>Marks a wounded enemy. This is on a child entity of that unit.</summary>
public struct BloodSeekSkillDebuff : IStructComponent
{
    public Entity seeker;
    public float unitHealthThreshold;
}
