namespace Orrery.Gameplay;

/// <summary>Reduces the damage of some hits to the unit.</summary>
public struct UnitDodgeSkill : IComponentStatic
{
    public bool useChance;

    /// <summary>From 0 to 1.</summary>
    public float chance;
    public bool useHitCounter;

    /// <summary>Only every n-th hit is dodged; -1 for every hit.</summary>
    public int everyHit;

    /// <summary>Whether the next two values are shares of the damage instead of amounts.</summary>
    public bool damageDodgePercent;
    public float damageDodgeFrom;
    public float damageDodgeTo;
}

public struct UnitHasDodgeSkill : ISkillMarker
{
    public Entity skill { get; set; }
}

public struct UnitDodgeSkillVisualEffect : ISkillEffect
{
    public Entity effect { get; set; }
}
