/*
 * Stores the whole allocator as a flat image and restores it. The image holds the table sizes and
 * version, then the 16 free lists, then each zone with its size in front; Serialize, ImageSize and
 * ReadImage must agree on this layout. Deserialize builds a separate allocator with ReadImage and
 * only replaces this one when all checks have passed. The blocks are checked last, because they
 * are compared with the free lists.
 */
namespace Loam.ECS;

public unsafe partial struct MemoryAllocator
{
    /// <summary>More than any state needs. Stored data with a higher number is refused before memory is allocated for it.</summary>
    const uint maxZones = 1 << 16;

    /// <summary>Writes the header, the free lists and the bytes of the zones as little-endian.</summary>
    public readonly void Serialize(ref StreamBufferWriter writer)
    {
        // Reserves room for the complete image. A sum beyond 32 bits throws instead of wrapping to
        // a small capacity.
        writer.SetCapacity(checked(writer.position + ImageSize()));
        writer.Write(zonesCapacity);
        writer.Write(zonesCount);
        writer.Write(initialSize);
        writer.Write(version);
        writer.Write((uint)FreeBlocks.POTS);
        for (int i = 0; i < FreeBlocks.POTS; i++)
        {
            writer.Write(freeBlocks[i].length);
            writer.Write(freeBlocks[i].items, freeBlocks[i].length);
        }
        for (uint i = 0; i < zonesCount; i++)
        {
            // A missing zone is stored as size 0, so the zones after it keep their ids and every
            // MemPtr stays correct.
            uint size = zones[i] == null ? 0 : zones[i]->size;
            writer.Write(size);
            if (size > 0)
                writer.Write(zones[i]->data, size);
        }
    }

    /// <summary>
    /// Reads stored data into this allocator. It can come from anywhere, so every count, size and offset is checked. If anything is wrong, all of it is
    /// refused and this allocator doesn't change.
    /// </summary>
    /// <exception cref="InvalidDataException">The data is damaged.</exception>
    public void Deserialize(ref StreamBufferReader reader)
    {
        var read = new MemoryAllocator(isValid ? allocatorLabel : NativeKind.Persistent);
        try
        {
            read.ReadImage(ref reader);
        }
        catch (EndOfStreamException end)
        {
            read.Dispose();
            throw new InvalidDataException("The memory image ends too early.", end);
        }
        catch (InvalidDataException)
        {
            read.Dispose();
            throw;
        }
        // Nothing can be refused from here on, so the old memory is released. The assignment hands
        // the native memory of the new allocator over, so it must not be disposed as well.
        Dispose();
        this = read;
        version++;
    }

    readonly uint ImageSize()
    {
        // Three numbers and the list count take 4 bytes each, the version 2, and each list length
        // 4. Without entries and zones that is 16 + 2 + 64 = 82 bytes.
        uint size = 4 * 4 + 2 + FreeBlocks.POTS * 4;
        for (int i = 0; i < FreeBlocks.POTS; i++)
            size += freeBlocks[i].length * MemPtr.SIZE;
        for (uint i = 0; i < zonesCount; i++)
            size = checked(size + 4 + (zones[i] == null ? 0 : zones[i]->size));
        return size;
    }

    void ReadImage(ref StreamBufferReader reader)
    {
        uint capacity = reader.Read<uint>();
        uint count = reader.Read<uint>();
        initialSize = reader.Read<uint>();
        version = reader.Read<ushort>();
        // Comes before MakeTable, so that a stored capacity can request 65536 entries at most.
        Check(capacity is > 0 and <= maxZones && count <= capacity && initialSize <= maxBlockSize, "header");
        freeBlocks.Initialize();
        zones = MakeTable(capacity, replaced: null);
        zonesCapacity = capacity;

        uint freeCount = ReadFreeBlocks(ref reader);
        // zonesCount itself is the loop variable, so it only counts the zones handled so far if a
        // check fails halfway.
        for (; zonesCount < count; zonesCount++)
        {
            uint size = reader.Read<uint>();
            if (size == 0)
                continue;
            // The lower limit leaves room for the first block header, which CheckBlocks relies on.
            // The upper one prevents allocating more than the data can fill.
            Check(size >= ZONE_HEADER_OFFSET + headerSize && size <= reader.Remaining, "zone size");
            var zone = zones[zonesCount] = MakeZone(size);
            // The image doesn't contain the original mark, so all bytes count as written and
            // CopyZone will copy the whole zone.
            zone->zeroedFrom = size;
            reader.Read(ref zone->data, size);
        }

        uint freeFound = 0;
        for (uint i = 0; i < count; i++)
            freeFound += CheckBlocks(i);
        // CheckBlocks has matched each free block with its own list entry. Equal totals therefore
        // mean that no entry is left over: 3 entries with 2 free blocks are refused.
        Check(freeFound == freeCount, "free list");
    }

    uint ReadFreeBlocks(ref StreamBufferReader reader)
    {
        Check(reader.Read<uint>() == FreeBlocks.POTS, "number of free lists");
        uint total = 0;
        for (int i = 0; i < FreeBlocks.POTS; i++)
        {
            ref var pot = ref freeBlocks[i];
            uint length = reader.Read<uint>();
            // Dividing avoids the overflow that multiplying the length could cause. With 80 bytes
            // left, 10 entries are the limit.
            Check(length <= reader.Remaining / MemPtr.SIZE, "free list length");
            Cuts._resizeArray(ref pot.items, ref pot.capacity, length);
            reader.Read(ref pot.items, length);
            pot.length = length;
            total += length;
        }
        return total;
    }

    /// <summary>Checks all blocks of a zone and returns the number of free ones.</summary>
    readonly uint CheckBlocks(uint zoneId)
    {
        var zone = zones[zoneId];
        if (zone == null)
            return 0;
        uint free = 0;
        uint previous = NONE;
        uint offset = ZONE_HEADER_OFFSET;
        while (true)
        {
            // The offset never exceeds the zone size here, so the subtraction can't wrap. Each
            // round advances by at least a header, so the loop ends.
            Check(zone->size - offset >= headerSize, "block header");
            var header = HeaderAt(zoneId, offset);
            uint rest = zone->size - offset - headerSize;
            Check(header->prev == previous && header->size <= rest, "block");
            if (header->freeIndex != NONE)
            {
                // The list follows from the size, so a block of 100 bytes must be in list 6, at
                // the position that its header names.
                ref var pot = ref freeBlocks[FreeBlocks.GetPot(header->size)];
                Check(header->freeIndex < pot.length && pot.items[header->freeIndex] == new MemPtr(zoneId, offset), "free block");
                free++;
            }
            previous = offset;
            offset += headerSize + header->size;
            // The last block has to end exactly at the end of the zone. Any other must link to the
            // header directly behind it, so gaps and overlaps are refused.
            if (header->size == rest)
            {
                Check(header->next == NONE, "last block");
                return free;
            }
            Check(header->next == offset, "next block");
        }
    }

    static void Check(bool holds, string what)
    {
        if (!holds)
            throw new InvalidDataException($"The memory image is damaged: its {what} does not add up.");
    }
}
