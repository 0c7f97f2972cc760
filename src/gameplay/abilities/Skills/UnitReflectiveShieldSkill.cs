namespace Orrery.Gameplay;

/// <summary>The unit answers hits with a bullet at the attacker.</summary>
public struct UnitReflectiveShieldSkill : IComponentStatic
{
    public bool useReflectChance;

    /// <summary>From 0 to 1.</summary>
    public float reflectChance;

    /// <summary>Share of a ranged attack's damage that is reflected.</summary>
    public float rangeDamageMultiplier;

    /// <summary>Share of a melee attack's damage that is reflected.</summary>
    public float meleeDamageMultiplier;
    public DataConfig? bulletConfig;
    public SoundRef sound;

    /// <summary>Start of the reflected bullet, relative to the unit.</summary>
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
