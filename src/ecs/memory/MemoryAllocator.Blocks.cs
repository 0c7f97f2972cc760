namespace Loam.ECS;

public unsafe partial struct MemoryAllocator
{
    /// <summary>Allocates a block of at least <paramref name="size"/> bytes. Its content is undefined.</summary>
    public MemPtr Alloc(uint size) => Alloc(size, out _);

    /// <inheritdoc cref="Alloc(uint)"/>
    public MemPtr Alloc(uint size, out safe_ptr pointer)
    {
        if (size > largestBlock)
            throw new OutOfMemoryException($"A block cannot hold {size} bytes.");
        size = (size + 3u) & ~3u;
        lockSpinner.Lock();
        var place = freeBlocks.Pop(ref this, size);
        if (!place.IsValid)
        {
            AddZone(size);
            place = freeBlocks.Pop(ref this, size);
        }
        Split(place, size);
        lockSpinner.Unlock();

        place.offset += headerSize;
        pointer = new safe_ptr(GetPtr(place));
        return place;
    }

    /// <summary>Frees a block. False for no block, or one that is already free. The caller's pointer doesn't change.</summary>
    public bool Free(in MemPtr memPtr)
    {
        if (!memPtr.IsValid)
            return false;
        var place = new MemPtr(memPtr.zoneId, memPtr.offset - headerSize);
        var header = Header(place);
        if (header->freeIndex != NONE)
            return false;

        lockSpinner.Lock();
        if (header->next != NONE)
        {
            var next = HeaderAt(place.zoneId, header->next);
            if (next->freeIndex != NONE)
                Absorb(place, header, next);
        }
        if (header->prev != NONE)
        {
            var prev = HeaderAt(place.zoneId, header->prev);
            if (prev->freeIndex != NONE)
            {
                freeBlocks.Remove(ref this, prev);
                place.offset = header->prev;
                Join(place, prev, header);
                header = prev;
            }
        }
        freeBlocks.Add(header, place);
        lockSpinner.Unlock();
        return true;
    }

    /// <summary>Extends a block in place or by moving it. Blocks never shrink. New bytes are undefined.</summary>
    public MemPtr ReAlloc(in MemPtr memPtr, uint size) => ReAlloc(memPtr, size, out _);

    /// <inheritdoc cref="ReAlloc(in MemPtr, uint)"/>
    public MemPtr ReAlloc(in MemPtr memPtr, uint size, out safe_ptr pointer)
    {
        if (!memPtr.IsValid)
            return Alloc(size, out pointer);
        lockSpinner.Lock();
        var place = new MemPtr(memPtr.zoneId, memPtr.offset - headerSize);
        var header = Header(place);
        uint oldSize = header->size;
        bool fits = size <= oldSize || GrowInPlace(place, header, size - oldSize);
        lockSpinner.Unlock();
        pointer = new safe_ptr(GetPtr(memPtr));
        if (fits)
            return memPtr;

        var source = pointer;
        var moved = Alloc(size, out pointer);
        Cuts._memcpy(source.ptr, pointer.ptr, oldSize);
        Free(memPtr);
        return moved;
    }

    readonly BlockHeader* HeaderAt(uint zoneId, uint offset) => (BlockHeader*)(zones[zoneId]->data + offset);

    void Split(MemPtr place, uint size)
    {
        var header = Header(place);
        if (header->size > (ulong)size + smallestRest)
        {
            uint restOffset = place.offset + headerSize + size;
            var rest = HeaderAt(place.zoneId, restOffset);
            rest->prev = place.offset;
            rest->next = header->next;
            rest->size = header->size - size - headerSize;
            if (header->next != NONE)
                HeaderAt(place.zoneId, header->next)->prev = restOffset;
            header->next = restOffset;
            header->size = size;
            freeBlocks.Add(rest, new MemPtr(place.zoneId, restOffset));
        }
        Touch(place, header);
    }

    bool GrowInPlace(MemPtr place, BlockHeader* header, uint delta)
    {
        if (header->next == NONE)
            return false;
        var next = HeaderAt(place.zoneId, header->next);
        if (next->freeIndex == NONE || delta > (ulong)next->size + headerSize)
            return false;

        if ((ulong)delta + smallestRest >= next->size)
        {
            Absorb(place, header, next);
            Touch(place, header);
            return true;
        }

        freeBlocks.Remove(ref this, next);
        uint restOffset = header->next + delta;
        uint after = next->next;
        uint restSize = next->size - delta;
        var rest = HeaderAt(place.zoneId, restOffset);
        rest->prev = place.offset;
        rest->next = after;
        rest->size = restSize;
        header->next = restOffset;
        header->size += delta;
        if (after != NONE)
            HeaderAt(place.zoneId, after)->prev = restOffset;
        freeBlocks.Add(rest, new MemPtr(place.zoneId, restOffset));
        Touch(place, header);
        return true;
    }

    /// <summary>Merges the block with the free one after it.</summary>
    void Absorb(MemPtr place, BlockHeader* header, BlockHeader* next)
    {
        freeBlocks.Remove(ref this, next);
        Join(place, header, next);
    }

    readonly void Join(MemPtr place, BlockHeader* header, BlockHeader* next)
    {
        next->freeIndex = swallowed;
        header->size += next->size + headerSize;
        header->next = next->next;
        if (header->next != NONE)
            HeaderAt(place.zoneId, header->next)->prev = place.offset;
    }

    /// <summary>Marks the bytes of the block and the following header as possibly not zero.</summary>
    readonly void Touch(MemPtr place, BlockHeader* header)
    {
        var zone = zones[place.zoneId];
        uint end = place.offset + headerSize + header->size;
        if (header->next != NONE)
            end += headerSize;
        if (end > zone->touched)
            zone->touched = end;
    }
}
