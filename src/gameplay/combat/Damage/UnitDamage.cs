using Loam.ECS.Collections.LowLevel;

namespace Orrery.Gameplay;

/// <summary>The authored damage table, with one entry per kind of target. The state contains a copy of it.</summary>
public struct UnitDamage : IComponentStatic, IComponentInitializable
{
    public Item[] items;
    public bool useDamageMultiplier;
    public float damageMultiplier;

    public readonly void Initialize(in Entity entity) =>
        entity.Set(
            new UnitDamageRuntime
            {
                items = UnitDamageRuntime.ToItems(ref Worlds.current.currentState!.allocator, items),
                useDamageMultiplier = useDamageMultiplier,
                damageMultiplier = damageMultiplier,
            }
        );

    public struct Item
    {
        /// <summary>Group of the target; None for all groups.</summary>
        public UnitGroupType groupType;

        /// <summary>Type id of the target; 0 for all types.</summary>
        public int type;

        /// <summary>Chance from 0 to 1 that this entry is used if it fits the target. Otherwise, the next entry is tried.</summary>
        public float attackChance;
        public float damageFrom;
        public float damageTo;
    }
}

public struct UnitDamageRuntime : IStructComponent, IComponentDisposable<UnitDamageRuntime>
{
    public MemArrayAllocator<Item> items;
    public bool useDamageMultiplier;
    public float damageMultiplier;

    /// <summary>Copies an authored table to the state's memory. The caller frees the copy.</summary>
    public static MemArrayAllocator<Item> ToItems(ref MemoryAllocator allocator, UnitDamage.Item[]? authored)
    {
        var items = new MemArrayAllocator<Item>(ref allocator, authored?.Length ?? 0);
        for (int i = 0; i < items.Length; i++)
        {
            var item = authored![i];
            items[in allocator, i] = new Item
            {
                groupType = item.groupType,
                type = item.type,
                attackChance = item.attackChance,
                damageFrom = item.damageFrom,
                damageTo = item.damageTo,
            };
        }
        return items;
    }

    public void OnDispose(ref MemoryAllocator allocator) => items.Dispose(ref allocator);

    public void ReplaceWith(ref MemoryAllocator allocator, in UnitDamageRuntime other)
    {
        items.ReplaceWith(ref allocator, in other.items);
        CopyValues(in other);
    }

    public void CopyFrom(ref MemoryAllocator allocator, in UnitDamageRuntime other)
    {
        items.CopyFrom(ref allocator, in other.items);
        CopyValues(in other);
    }

    void CopyValues(in UnitDamageRuntime other)
    {
        useDamageMultiplier = other.useDamageMultiplier;
        damageMultiplier = other.damageMultiplier;
    }

    public struct Item
    {
        public UnitGroupType groupType;
        public int type;
        public float attackChance;
        public float damageFrom;
        public float damageTo;
    }
}
