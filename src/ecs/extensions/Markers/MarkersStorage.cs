using Loam.ECS.Collections.LowLevel;

namespace Loam.ECS;

/// <summary>
/// A message of the input or network to the systems' update pass. It isn't part of the state, and there is at most one of each type. It is removed after
/// the next update pass.
/// </summary>
public interface IMarker;

struct MarkersStorage : IPlugin
{
    struct Slot
    {
        public bool exists;

        /// <summary>Reused for the next marker of this type.</summary>
        public MemPtr value;
    }

    MemArrayAllocator<Slot> slots;

    public readonly void Initialize(int key, ref MemoryAllocator allocator) { }

    public bool Add<T>(ref MemoryAllocator allocator, in T marker)
        where T : unmanaged, IMarker
    {
        int id = MarkerInfo<T>.id;
        slots.Resize(ref allocator, id + 1);
        ref var slot = ref slots[in allocator, id];
        if (!slot.value.IsValid)
            slot.value = allocator.Alloc<T>();
        allocator.Ref<T>(slot.value) = marker;
        bool isNew = !slot.exists;
        slot.exists = true;
        return isNew;
    }

    public readonly bool Get<T>(ref MemoryAllocator allocator, out T marker)
        where T : unmanaged, IMarker
    {
        int id = MarkerInfo<T>.id;
        bool exists = id < slots.Length && slots[in allocator, id].exists;
        marker = exists ? allocator.Ref<T>(slots[in allocator, id].value) : default;
        return exists;
    }

    public readonly void RemoveMarkers(ref MemoryAllocator allocator)
    {
        foreach (ref var slot in slots.AsSpan(in allocator))
            slot.exists = false;
    }
}

static class MarkersCounter
{
    public static int counter;
}

static class MarkerInfo<T>
{
    public static readonly int id = MarkersCounter.counter++;
}
