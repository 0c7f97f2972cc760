namespace Orrery.Gameplay;

// Inside the namespace, so that List is the one of the state's memory.
using Loam.ECS.Collections.LowLevel;

/// <summary>On the shared entity: the amounts of mana that rise where players have got them, oldest first.</summary>
public struct ResourcesPopupItems : IComponentDisposable<ResourcesPopupItems>
{
    public List<Item> items;

    /// <summary>Shows a gain of mana where it happened.</summary>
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
        /// <summary>Who has got it.</summary>
        public Entity player;
        public float3 position;
        public int value;

        /// <summary>How much of its time is over, from 0 to 1.</summary>
        public float timer;
    }
}
