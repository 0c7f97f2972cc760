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

/// <summary>Which shots and hits activate the elixir. An omitted kind or layer matches nothing.</summary>
public struct ElixirShotFilter
{
    public UnitPlayableType sourceUnitPlayableType;

    /// <summary>Only shots that take time to arrive, no melee attacks.</summary>
    public bool onlyThroughTheAir;
    public Layer targetUnitLayer;
    public UnitPlayableType targetUnitPlayableType;

    /// <summary>Whether the target is a melee or ranged unit.</summary>
    public DamageType targetUnitDamageType;
    public DamageFilterType damageFilterType;

    /// <summary>Compared with the estimated damage of the shot.</summary>
    public float damageFilterValue;
}
