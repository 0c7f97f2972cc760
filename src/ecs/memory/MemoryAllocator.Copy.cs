namespace Loam.ECS;

public unsafe partial struct MemoryAllocator
{
    /// <summary>
    /// Copies the other allocator, so that every <see cref="MemPtr"/> refers to the same bytes in both. Machine addresses and references into this
    /// allocator become invalid.
    /// </summary>
    public void CopyFrom(in MemoryAllocator other)
    {
        if (other.zones == zones)
            return;
        if (!other.isValid)
        {
            Dispose();
            return;
        }
        if (allocatorLabel == NativeKind.None)
            allocatorLabel = other.allocatorLabel;
        initialSize = other.initialSize;
        freeBlocks.CopyFrom(other.freeBlocks);
        FitTable(other.zonesCapacity, other.zonesCount);
        for (uint i = 0; i < other.zonesCount; i++)
            CopyZone(ref zones[i], other.zones[i]);
        zonesCount = other.zonesCount;
        version = (ushort)(other.version + 1);
    }

    void FitTable(uint capacity, uint count)
    {
        for (uint i = count; i < zonesCount; i++)
        {
            FreeZone(zones[i]);
            zones[i] = null;
        }
        if (zones != null && zonesCapacity == capacity)
            return;
        var table = MakeTable(capacity, replaced: null);
        Cuts._memcpy(zones, table, Math.Min(count, zonesCount) * sizeof(Zone*));
        FreeTables(zones);
        zones = table;
        zonesCapacity = capacity;
    }

    // PERF: reuses zones of the right size and only copies bytes that were ever written. Storing a state then costs no more than copying its bytes.
    static void CopyZone(ref Zone* zone, Zone* source)
    {
        if (source == null || zone != null && zone->size != source->size)
        {
            FreeZone(zone);
            zone = null;
        }
        if (source == null)
            return;
        if (zone == null)
            zone = MakeZone(source->size);
        Cuts._memcpy(source->data, zone->data, source->zeroedFrom);
        if (zone->zeroedFrom > source->zeroedFrom)
            Cuts._memclear(zone->data + source->zeroedFrom, zone->zeroedFrom - source->zeroedFrom);
        zone->zeroedFrom = source->zeroedFrom;
    }
}
