using System.Runtime.CompilerServices;

namespace Loam.ECS;

/// <summary>
/// The heap of a state. Blocks are in large zones that never move and are addressed by <see cref="MemPtr"/>, so copying the bytes of the zones copies
/// everything in them. The same calls in the same order return the same addresses on every machine.
/// </summary>
/// <remarks>
/// <c>Alloc</c>, <c>ReAlloc</c> and <c>Free</c> can be called by several threads in parallel. Nothing else may run while the allocator is copied, read
/// from stored data or disposed. Always pass it by reference.
/// </remarks>
public unsafe partial struct MemoryAllocator
{
    public const uint ZONE_HEADER_OFFSET = 4;
    public const uint MIN_ZONE_SIZE = 512 * 1024;
    public const uint MIN_ZONE_SIZE_IN_KB = 512;
    public const uint DEFAULT_ZONES_CAPACITY = 10;

    internal const uint NONE = uint.MaxValue;

    /// <summary>Written to the header of a block that was merged into another one, to detect that it is freed again.</summary>
    const uint mergedMarker = NONE - 1;

    const uint headerSize = 16;

    const uint maxBlockSize = (uint.MaxValue - headerSize - ZONE_HEADER_OFFSET) & ~3u;

    /// <summary>A block is only split if more than this remains.</summary>
    const uint minRemainder = 32;

    public struct Zone
    {
        public byte* data;
        public uint size;

        /// <summary>All bytes from here on are still zero, so they aren't copied.</summary>
        public uint zeroedFrom;

        public readonly safe_ptr root => new(data);
        public readonly safe_ptr firstBlock => new(data + ZONE_HEADER_OFFSET);
    }

    public struct BlockHeader
    {
        /// <summary>Index in the list of free blocks with this size, or <see cref="NONE"/> for a used block.</summary>
        public uint freeIndex;
        public uint prev;
        public uint next;
        public uint size;

        public override readonly string ToString() => $"FreeIndex: {freeIndex}, prev: {prev}, next: {next}, size: {size}";
    }

    public Zone** zones;
    public uint zonesCapacity;
    public uint zonesCount;
    public uint initialSize;
    public FreeBlocks freeBlocks;
    public NativeKind allocatorLabel;

    /// <summary>The version of the allocator from which this one was copied, plus one.</summary>
    public ushort version;
    public LockSpinner lockSpinner;

    public MemoryAllocator(NativeKind kind)
    {
        allocatorLabel = kind;
    }

    public readonly bool isValid => allocatorLabel != NativeKind.None;

    public static MemoryAllocator Create(uint initialSize)
    {
        MemoryAllocator allocator = default;
        allocator.Initialize(initialSize);
        return allocator;
    }

    public void Initialize(uint initialSize) => Initialize(DEFAULT_ZONES_CAPACITY, initialSize, NativeKind.Persistent, ignoreSizeRestrictions: false);

    public void Initialize(uint zonesCapacity, uint initialSize, NativeKind kind, bool ignoreSizeRestrictions)
    {
        this = new MemoryAllocator(kind)
        {
            zonesCapacity = Math.Max(1, zonesCapacity),
            initialSize = Math.Min(maxBlockSize, ignoreSizeRestrictions ? initialSize : Math.Max(MIN_ZONE_SIZE, initialSize)),
        };
        freeBlocks.Initialize();
        zones = MakeTable(this.zonesCapacity, replaced: null);
        AddZone(0);
    }

    public void Dispose()
    {
        freeBlocks.Dispose();
        for (uint i = 0; i < zonesCount; i++)
            FreeZone(zones[i]);
        FreeTables(zones);
        this = default;
    }

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public readonly byte* GetPtr(in MemPtr ptr) => zones[ptr.zoneId]->data + ptr.offset;

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public readonly byte* GetPtr(in MemPtr ptr, uint offset) => zones[ptr.zoneId]->data + ptr.offset + offset;

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public readonly byte* GetPtr(in MemPtr ptr, int offset) => zones[ptr.zoneId]->data + ptr.offset + (long)offset;

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public readonly safe_ptr GetUnsafePtr(in MemPtr ptr, uint offset = 0) => new(zones[ptr.zoneId]->data + (ptr.offset + offset));

    /// <summary>Converts an address inside a zone to a <see cref="MemPtr"/>.</summary>
    public readonly MemPtr GetSafePtr(void* pointer, uint zoneId) => new(zoneId, (uint)((byte*)pointer - zones[zoneId]->data));

    /// <summary>Copies bytes. Source and target can overlap.</summary>
    public readonly void MemMove(in MemPtr dstPtr, in MemPtr srcPtr, long size) => Cuts._memmove(GetPtr(srcPtr), GetPtr(dstPtr), size);

    public readonly void MemMove(in MemPtr dstPtr, long dstIndex, in MemPtr srcPtr, long srcIndex, long size) =>
        Cuts._memmove(GetPtr(srcPtr) + srcIndex, GetPtr(dstPtr) + dstIndex, size);

    public readonly void MemClear(in MemPtr ptr, long offset, long size) => Cuts._memclear(GetPtr(ptr) + offset, size);

    internal readonly BlockHeader* Header(in MemPtr pointer) => (BlockHeader*)GetPtr(pointer);

    void AddZone(uint payload)
    {
        payload = Math.Max(initialSize, payload);
        if (zonesCount == zonesCapacity)
        {
            var grown = MakeTable(zonesCapacity * 2, replaced: zones);
            Cuts._memcpy(zones, grown, zonesCount * sizeof(Zone*));
            // Other threads can use either table meanwhile, because both refer to the same zones.
            Thread.MemoryBarrier();
            zones = grown;
            zonesCapacity *= 2;
        }
        var zone = MakeZone(payload + headerSize + ZONE_HEADER_OFFSET);
        zone->zeroedFrom = ZONE_HEADER_OFFSET + headerSize;
        var first = (BlockHeader*)(zone->data + ZONE_HEADER_OFFSET);
        first->prev = NONE;
        first->next = NONE;
        first->size = payload;
        zones[zonesCount] = zone;
        freeBlocks.Add(first, new MemPtr(zonesCount, ZONE_HEADER_OFFSET));
        zonesCount++;
    }

    static Zone* MakeZone(uint size)
    {
        var zone = Cuts._makeArray<Zone>(1, clearMemory: true);
        zone->data = Cuts._makeArray<byte>(size, clearMemory: true);
        zone->size = size;
        return zone;
    }

    static void FreeZone(Zone* zone)
    {
        if (zone == null)
            return;
        Cuts._free(zone->data);
        Cuts._free(zone);
    }

    /// <summary>The slot before the first one stores the previous table, which is freed with the allocator.</summary>
    static Zone** MakeTable(uint capacity, Zone** replaced)
    {
        var table = (Zone**)Cuts._makeArray<nint>(capacity + 1, clearMemory: true);
        table[0] = (Zone*)replaced;
        return table + 1;
    }

    static void FreeTables(Zone** table)
    {
        while (table != null)
        {
            var replaced = (Zone**)table[-1];
            Cuts._free(table - 1);
            table = replaced;
        }
    }
}
