namespace Orrery.Gameplay;

/// <summary>The bullet jumps from its target to further ones.</summary>
public struct BulletMultipleTargets : IComponentStatic, IComponentInitializable
{
    /// <summary>Jumps after the first hit.</summary>
    public int value;

    /// <summary>World units of a jump at most.</summary>
    public float nextTargetRange;

    /// <summary>Changes for the last jumps: the last entry belongs to the last one.</summary>
    public Item[] targetBulletConfigs;

    public readonly void Initialize(in Entity entity) => entity.Set(new BulletMultipleTargetsRuntime { value = value, nextTargetRange = nextTargetRange });

    public struct Item
    {
        /// <summary>On the damage of the bullet before; 0 changes nothing.</summary>
        public float damageMultiplier;

        /// <summary>Put over the bullet.</summary>
        public DataConfig? config;
    }
}

public struct BulletMultipleTargetsRuntime : IStructComponent
{
    /// <summary>Jumps that are left.</summary>
    public int value;
    public float nextTargetRange;
}

/// <summary>The targets of the chain so far. It never returns to them.</summary>
public struct BulletMultipleTargetsStack : IStructComponent
{
    public StackArray10<Entity> stack;
}
