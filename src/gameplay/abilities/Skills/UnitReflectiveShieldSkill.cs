namespace Orrery.Gameplay;

/// <summary>Hits are answered with a shot.</summary>
public struct UnitReflectiveShieldSkill : IComponentStatic
{
    public bool useReflectChance;

    /// <summary>From 0 to 1.</summary>
    public float reflectChance;

    /// <summary>Share of a shot's damage that goes back.</summary>
    public float rangeDamageMultiplier;

    /// <summary>Share of a blow's damage that goes back.</summary>
    public float meleeDamageMultiplier;
    public DataConfig? bulletConfig;
    public SoundRef sound;

    /// <summary>From where the answer comes.</summary>
    public float3 reflectedBulletPos;

    /// <summary>Seconds.</summary>
    public float effectLifetime;
}

public struct UnitHasReflectiveShieldSkill : ISkillMarker
{
    public Entity skill { get; set; }
}

public struct UnitReflectiveShieldVisualEffect : ISkillEffect
{
    public Entity effect { get; set; }
}
