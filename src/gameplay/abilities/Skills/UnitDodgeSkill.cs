namespace Orrery.Gameplay;

/// <summary>Some of the hits that the unit takes do less.</summary>
public struct UnitDodgeSkill : IComponentStatic
{
    public bool useChance;

    /// <summary>From 0 to 1.</summary>
    public float chance;
    public bool useHitCounter;

    /// <summary>Only each so manieth hit; -1 for each.</summary>
    public int everyHit;

    /// <summary>The next two are shares of the hit, not amounts.</summary>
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
