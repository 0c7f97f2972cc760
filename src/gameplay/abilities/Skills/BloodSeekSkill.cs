namespace Orrery.Gameplay;

/// <summary>The unit's team sees wounded enemies everywhere.</summary>
public struct BloodSeekSkill : IStructComponent
{
    /// <summary>Units with at most this share of their health count as wounded.</summary>
    public float unitHealthThreshold;
    public DataConfig? debuff;
}

/// <summary>On a wounded enemy, below it.</summary>
public struct BloodSeekSkillDebuff : IStructComponent
{
    public Entity seeker;
    public float unitHealthThreshold;
}
