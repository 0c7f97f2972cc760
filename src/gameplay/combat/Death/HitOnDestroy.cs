using Loam.ECS.Collections.LowLevel;

namespace Orrery.Gameplay;

/// <summary>The unit bursts when it falls.</summary>
public struct HitOnDestroy : IComponentStatic, IComponentInitializable
{
    /// <summary>Empty for the unit's own damage.</summary>
    public UnitDamage.Item[] damage;
    public DataConfig? bullet;
    public bool useDamageMultiplier;
    public float damageMultiplier;

    public readonly void Initialize(in Entity entity)
    {
        ref var allocator = ref Worlds.current.currentState!.allocator;
        entity.Set(
            new HitOnDestroyRuntime
            {
                damage = UnitDamageRuntime.ToItems(ref allocator, damage),
                bullet = bullet!,
                useDamageMultiplier = useDamageMultiplier,
                damageMultiplier = damageMultiplier,
            }
        );
    }
}

public struct HitOnDestroyRuntime : IComponentDisposable<HitOnDestroyRuntime>
{
    public MemArrayAllocator<UnitDamageRuntime.Item> damage;
    public ConfigId<DataConfig> bullet;
    public bool useDamageMultiplier;
    public float damageMultiplier;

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

    void CopyValues(in HitOnDestroyRuntime other) =>
        (bullet, useDamageMultiplier, damageMultiplier) = (other.bullet, other.useDamageMultiplier, other.damageMultiplier);
}
