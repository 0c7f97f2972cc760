namespace Orrery.Gameplay;

// Inside the namespace, so that List is the one in the state's memory.
using Loam.ECS.Collections.LowLevel;

/// <summary>On the shared entity: the amounts of mana that are shown where players got them, oldest first.</summary>
public struct ResourcesPopupItems : IComponentDisposable<ResourcesPopupItems>
{
    public List<Item> items;

    /// <summary>Shows how much mana a player got, at the place where this happened.</summary>
    public static void Add(in Entity player, float3 position, int value)
    {
        var world = Worlds.current;
        ref var shown = ref world.GetSharedData<ResourcesPopupItems>();
        ref var memory = ref world.currentState!.allocator;
        if (!shown.items.isCreated)
            shown.items = new List<Item>(ref memory, 10);
        shown.items.Add(
            ref memory,
            new Item
            {
                player = player,
                position = position,
                value = value,
            }
        );
    }

    public void OnDispose(ref MemoryAllocator allocator) => items.Dispose(ref allocator);

    public void ReplaceWith(ref MemoryAllocator allocator, in ResourcesPopupItems other) => items.ReplaceWith(ref allocator, in other.items);

    public void CopyFrom(ref MemoryAllocator allocator, in ResourcesPopupItems other) => items.CopyFrom(ref allocator, in other.items);

    public struct Item
    {
        /// <summary>The player who got the mana.</summary>
        public Entity player;
        public float3 position;
        public int value;

        /// <summary>Elapsed share of the display time, from 0 to 1.</summary>
        public float timer;
    }
}
