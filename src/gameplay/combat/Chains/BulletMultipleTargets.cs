namespace Orrery.Gameplay;

/// <summary>The bullet jumps from its target to other units.</summary>
public struct BulletMultipleTargets : IComponentStatic, IComponentInitializable
{
    /// <summary>Number of jumps after the first hit.</summary>
    public int value;

    /// <summary>Maximum distance of a jump, in world units.</summary>
    public float nextTargetRange;

    /// <summary>Changes for the last jumps. The last entry belongs to the last jump.</summary>
    public Item[] targetBulletConfigs;

    public readonly void Initialize(in Entity entity) => entity.Set(new BulletMultipleTargetsRuntime { value = value, nextTargetRange = nextTargetRange });

    public struct Item
    {
        /// <summary>Factor on the previous bullet's damage; 0 for no change.</summary>
        public float damageMultiplier;

        /// <summary>Components that replace those of the bullet.</summary>
        public DataConfig? config;
    }
}

public struct BulletMultipleTargetsRuntime : IStructComponent
{
    /// <summary>Number of jumps that are left.</summary>
    public int value;
    public float nextTargetRange;
}

/// <summary>
/// Previous targets of the chain. The bullet never returns to them. The chain's first bullet has none until it arrives, and whatever strengthens new
/// bullets only affects that one: the others inherit its damage.
/// </summary>
public struct BulletMultipleTargetsStack : IStructComponent
{
    public StackArray10<Entity> stack;
}
