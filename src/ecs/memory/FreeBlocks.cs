using System.Numerics;

namespace Loam.ECS;

/// <summary>
/// The free blocks of an allocator in 16 classes of size. Their order decides which block an allocation gets, so it is
/// copied with the allocator and every machine hands out the same places.
/// </summary>
public unsafe struct FreeBlocks
{
    public const int POTS = 16;
    const int lastPot = POTS - 1;

    public struct Block
    {
        public MemPtr* items;
        public uint length;
        public uint capacity;

        internal void Add(MemoryAllocator.BlockHeader* header, MemPtr place)
        {
            if (length == capacity)
                Cuts._resizeArray(ref items, ref capacity, Math.Max(10, capacity * 2));
            header->freeIndex = length;
            items[length++] = place;
        }

        internal void Remove(ref MemoryAllocator allocator, MemoryAllocator.BlockHeader* header)
        {
            var last = items[--length];
            if (header->freeIndex != length)
            {
                items[header->freeIndex] = last;
                allocator.Header(last)->freeIndex = header->freeIndex;
            }
            header->freeIndex = MemoryAllocator.NONE;
        }

        /// <param name="iterateAll">Look at every block from the first on; otherwise only at the last one.</param>
        internal MemPtr Pop(ref MemoryAllocator allocator, uint size, bool iterateAll)
        {
            for (uint i = iterateAll || length == 0 ? 0 : length - 1; i < length; i++)
            {
                var place = items[i];
                var header = allocator.Header(place);
                if (header->size < size)
                    continue;
                Remove(ref allocator, header);
                return place;
            }
            return MemPtr.Invalid;
        }

        internal void CopyFrom(in Block other)
        {
            if (capacity < other.length)
            {
                length = 0;
                Cuts._resizeArray(ref items, ref capacity, other.capacity);
            }
            length = other.length;
            if (length > 0)
                Cuts._memcpy(other.items, items, length * MemPtr.SIZE);
        }
    }

    Block* pots;

    public readonly bool IsCreated => pots != null;

    public readonly ref Block this[int pot] => ref pots[pot];

    public void Initialize()
    {
        pots = Cuts._makeArray<Block>(POTS, clearMemory: true);
    }

    public void Dispose()
    {
        if (pots == null)
            return;
        for (int i = 0; i < POTS; i++)
            Cuts._free(pots[i].items);
        Cuts._free(pots);
        pots = null;
    }

    public void CopyFrom(in FreeBlocks other)
    {
        if (pots == null)
            Initialize();
        for (int i = 0; i < POTS; i++)
            pots[i].CopyFrom(other.pots[i]);
    }

    /// <summary>Pot k holds the sizes above 2^k up to 2^(k+1); the last one also everything that fits none.</summary>
    public static int GetPot(uint size)
    {
        int pot = size < 2 ? lastPot : BitOperations.Log2(size - 1);
        return Math.Min(pot, lastPot);
    }

    internal readonly void Add(MemoryAllocator.BlockHeader* header, MemPtr place) => pots[GetPot(header->size)].Add(header, place);

    internal readonly void Remove(ref MemoryAllocator allocator, MemoryAllocator.BlockHeader* header) =>
        pots[GetPot(header->size)].Remove(ref allocator, header);

    internal readonly MemPtr Pop(ref MemoryAllocator allocator, uint size)
    {
        // An empty block fits everywhere, so its search starts at the first pot.
        for (int pot = size < 2 ? 0 : GetPot(size); pot < POTS; pot++)
        {
            var place = pots[pot].Pop(ref allocator, size, iterateAll: pot == lastPot);
            if (place.IsValid)
                return place;
        }
        return MemPtr.Invalid;
    }
}
