using System.Numerics;

namespace Loam.ECS;

/// <summary>
/// The free blocks of an allocator, grouped by size in 16 lists. Their order determines which block an allocation gets. They are copied with the
/// allocator, so that every machine returns the same addresses.
/// </summary>
public unsafe struct FreeBlocks
{
    public const int POTS = 16;
    const int lastPot = POTS - 1;

    // PERF: there are few blocks above 2 KB, so each allocation searches for the smallest one that fits: the state of 500 fighters takes 2.3 MB instead of
    // 2.7.
    const int firstSearchedPot = 11;

    public struct Block
    {
        public MemPtr* items;
        public uint length;
        public uint capacity;

        internal void Add(MemoryAllocator.BlockHeader* header, MemPtr pointer)
        {
            if (length == capacity)
                Cuts._resizeArray(ref items, ref capacity, Math.Max(10, capacity * 2));
            header->freeIndex = length;
            items[length++] = pointer;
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

        /// <summary>Returns the last block if it is large enough.</summary>
        internal MemPtr Pop(ref MemoryAllocator allocator, uint size) =>
            length > 0 && allocator.Header(items[length - 1])->size >= size ? Take(ref allocator, length - 1) : MemPtr.Invalid;

        /// <summary>Returns the smallest block that is large enough, so that larger ones aren't split.</summary>
        internal MemPtr PopTightest(ref MemoryAllocator allocator, uint size)
        {
            uint best = MemoryAllocator.NONE,
                bestSize = MemoryAllocator.NONE;
            for (uint i = 0; i < length; i++)
            {
                uint found = allocator.Header(items[i])->size;
                if (found >= size && found < bestSize)
                    (best, bestSize) = (i, found);
            }
            return best == MemoryAllocator.NONE ? MemPtr.Invalid : Take(ref allocator, best);
        }

        MemPtr Take(ref MemoryAllocator allocator, uint index)
        {
            var pointer = items[index];
            Remove(ref allocator, allocator.Header(pointer));
            return pointer;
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

    /// <summary>List k contains sizes above 2^k up to 2^(k+1). The last one also contains everything that fits in no other.</summary>
    public static int GetPot(uint size)
    {
        int pot = size < 2 ? lastPot : BitOperations.Log2(size - 1);
        return Math.Min(pot, lastPot);
    }

    internal readonly void Add(MemoryAllocator.BlockHeader* header, MemPtr pointer) => pots[GetPot(header->size)].Add(header, pointer);

    internal readonly void Remove(ref MemoryAllocator allocator, MemoryAllocator.BlockHeader* header) =>
        pots[GetPot(header->size)].Remove(ref allocator, header);

    internal readonly MemPtr Pop(ref MemoryAllocator allocator, uint size)
    {
        // An empty block fits everywhere, so the search starts with the first list.
        for (int pot = size < 2 ? 0 : GetPot(size); pot < POTS; pot++)
        {
            var pointer = pot >= firstSearchedPot ? pots[pot].PopTightest(ref allocator, size) : pots[pot].Pop(ref allocator, size);
            if (pointer.IsValid)
                return pointer;
        }
        return MemPtr.Invalid;
    }
}
