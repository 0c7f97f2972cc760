using Loam.ECS.Collections.LowLevel;

namespace Orrery.Gameplay;

/// <summary>The unit heals others around it with each of its shots.</summary>
public struct HealInRangePerAttack : IComponentStatic, IComponentInitializable
{
    /// <summary>Health for each shot.</summary>
    public float healthValue;

    /// <summary>World units.</summary>
    public float range;

    /// <summary>The healer may heal itself.</summary>
    public bool self;

    /// <summary>Groups that are healed; empty for all.</summary>
    public UnitGroupType[] includeGroups;

    /// <summary>Groups that are left out.</summary>
    public UnitGroupType[] ignoreGroups;

    public readonly void Initialize(in Entity entity)
    {
        ref var allocator = ref Worlds.currentWorld!.currentState!.allocator;
        entity.Set(
            new HealInRangePerAttackRuntime
            {
                healthValue = healthValue,
                range = range,
                self = self,
                includeGroups = new MemArrayAllocator<UnitGroupType>(ref allocator, includeGroups ?? []),
                ignoreGroups = new MemArrayAllocator<UnitGroupType>(ref allocator, ignoreGroups ?? []),
            }
        );
    }
}

public struct HealInRangePerAttackRuntime : IComponentDisposable<HealInRangePerAttackRuntime>
{
    public float healthValue;
    public float range;
    public bool self;
    public MemArrayAllocator<UnitGroupType> includeGroups;
    public MemArrayAllocator<UnitGroupType> ignoreGroups;

    public void OnDispose(ref MemoryAllocator allocator)
    {
        includeGroups.Dispose(ref allocator);
        ignoreGroups.Dispose(ref allocator);
        this = default;
    }

    public void ReplaceWith(ref MemoryAllocator allocator, in HealInRangePerAttackRuntime other)
    {
        includeGroups.ReplaceWith(ref allocator, in other.includeGroups);
        ignoreGroups.ReplaceWith(ref allocator, in other.ignoreGroups);
        (healthValue, range, self) = (other.healthValue, other.range, other.self);
    }

    public void CopyFrom(ref MemoryAllocator allocator, in HealInRangePerAttackRuntime other)
    {
        includeGroups.CopyFrom(ref allocator, in other.includeGroups);
        ignoreGroups.CopyFrom(ref allocator, in other.ignoreGroups);
        (healthValue, range, self) = (other.healthValue, other.range, other.self);
    }
}
