namespace Orrery.Gameplay;

public enum DamageFilterType : byte
{
    None,
    GreaterThan,
    LowerThan,
}

public struct ElixirActivateOnBulletSpawn : IComponentStatic
{
    public ElixirShotFilter shot;
}

/// <summary>Which shots and hits count. A kind that is left out never does.</summary>
public struct ElixirShotFilter
{
    public UnitPlayableType sourceUnitPlayableType;

    /// <summary>Only shots that take time to arrive, no melee attacks.</summary>
    public bool onlyThroughTheAir;
    public Layer targetUnitLayer;
    public UnitPlayableType targetUnitPlayableType;

    /// <summary>How the target fights.</summary>
    public DamageType targetUnitDamageType;
    public DamageFilterType damageFilterType;

    /// <summary>Compared with what the shot may do.</summary>
    public float damageFilterValue;
}
