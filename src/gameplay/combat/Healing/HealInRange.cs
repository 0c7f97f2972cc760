using Loam.ECS.Collections.LowLevel;

namespace Orrery.Gameplay;

/// <summary>The unit heals others around it.</summary>
public struct HealInRange : IComponentStatic, IComponentInitializable
{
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
            new HealInRangeRuntime
            {
                range = range,
                self = self,
                includeGroups = new MemArrayAllocator<UnitGroupType>(ref allocator, includeGroups ?? []),
                ignoreGroups = new MemArrayAllocator<UnitGroupType>(ref allocator, ignoreGroups ?? []),
            }
        );
    }
}

public struct HealInRangeRuntime : IComponentDisposable<HealInRangeRuntime>
{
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

    public void ReplaceWith(ref MemoryAllocator allocator, in HealInRangeRuntime other)
    {
        includeGroups.ReplaceWith(ref allocator, in other.includeGroups);
        ignoreGroups.ReplaceWith(ref allocator, in other.ignoreGroups);
        (range, self) = (other.range, other.self);
    }

    public void CopyFrom(ref MemoryAllocator allocator, in HealInRangeRuntime other)
    {
        includeGroups.CopyFrom(ref allocator, in other.includeGroups);
        ignoreGroups.CopyFrom(ref allocator, in other.ignoreGroups);
        (range, self) = (other.range, other.self);
    }
}
