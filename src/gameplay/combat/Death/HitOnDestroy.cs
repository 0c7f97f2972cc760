using Loam.ECS.Collections.LowLevel;

namespace Orrery.Gameplay;

/// <summary>The unit explodes when it dies.</summary>
public struct HitOnDestroy : IComponentStatic, IComponentInitializable
{
    /// <summary>Damage of the explosion. If empty, the unit's own damage is used, in addition to the damage that its template defines here.</summary>
    public UnitDamage.Item[] damage;
    public DataConfig? bullet;
    public bool useDamageMultiplier;
    public float damageMultiplier;

    public readonly void Initialize(in Entity entity)
    {
        float multiplier = useDamageMultiplier ? damageMultiplier : 1f;
        ref var burst = ref entity.Get<HitOnDestroyRuntime>();
        burst.bullet = bullet!;
        if (damage is not { Length: > 0 })
        {
            burst.ownDamage = multiplier;
            return;
        }
        ref var allocator = ref Worlds.current.currentState!.allocator;
        burst.damage.Dispose(ref allocator);
        burst.damage = UnitDamageRuntime.ToItems(ref allocator, damage);
        burst.damageMultiplier = multiplier;
    }
}

public struct HitOnDestroyRuntime : IComponentDisposable<HitOnDestroyRuntime>
{
    public MemArrayAllocator<UnitDamageRuntime.Item> damage;
    public ConfigId<DataConfig> bullet;
    public float damageMultiplier;

    /// <summary>Share of the unit's normal damage that its explosion causes in addition.</summary>
    public float ownDamage;

    public void OnDispose(ref MemoryAllocator allocator) => damage.Dispose(ref allocator);

    public void ReplaceWith(ref MemoryAllocator allocator, in HitOnDestroyRuntime other)
    {
        damage.ReplaceWith(ref allocator, in other.damage);
        CopyValues(in other);
    }

    public void CopyFrom(ref MemoryAllocator allocator, in HitOnDestroyRuntime other)
    {
        damage.CopyFrom(ref allocator, in other.damage);
        CopyValues(in other);
    }

    void CopyValues(in HitOnDestroyRuntime other) => (bullet, damageMultiplier, ownDamage) = (other.bullet, other.damageMultiplier, other.ownDamage);
}
