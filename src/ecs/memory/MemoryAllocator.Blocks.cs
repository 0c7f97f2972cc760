/*
 * Hands out, frees and extends blocks inside the zones of the allocator. Each block starts with a
 * header that links it by offset to its neighbours in the zone, and freeIndex in that header tells
 * whether the block is in a list of FreeBlocks. Alloc takes a block from the lists and gives back
 * what it doesn't need, Free joins a block with free neighbours, and ReAlloc tries to take over
 * the free block behind before it moves the content. The lock guards these changes and isn't
 * reentrant.
 */
namespace Loam.ECS;

public unsafe partial struct MemoryAllocator
{
    /// <summary>Allocates a block of at least <paramref name="size"/> bytes. Its content is undefined.</summary>
    public MemPtr Alloc(uint size) => Alloc(size, out _);

    /// <inheritdoc cref="Alloc(uint)"/>
    public MemPtr Alloc(uint size, out safe_ptr pointer)
    {
        if (size > maxBlockSize)
            throw new OutOfMemoryException($"A block cannot hold {size} bytes.");
        // Rounds up to a multiple of 4: 5 becomes 8, while 0 and 8 stay.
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

        // The caller's address is behind the header. Free and ReAlloc subtract headerSize again to
        // find the header.
        place.offset += headerSize;
        pointer = new safe_ptr(GetPtr(place));
        return place;
    }

    /// <summary>Frees a block. False for no block, or one that is already free. The caller's pointer doesn't change.</summary>
    public bool Free(in MemPtr memPtr)
    {
        if (!memPtr.IsValid)
            return false;
        var pointer = new MemPtr(memPtr.zoneId, memPtr.offset - headerSize);
        var header = Header(pointer);
        // A used block has NONE here, a listed one its position in the list, and one that was
        // merged into another has mergedMarker.
        if (header->freeIndex != NONE)
            return false;

        lockSpinner.Lock();
        if (header->next != NONE)
        {
            var next = HeaderAt(pointer.zoneId, header->next);
            if (next->freeIndex != NONE)
                MergeWithNext(pointer, header, next);
        }
        if (header->prev != NONE)
        {
            var prev = HeaderAt(pointer.zoneId, header->prev);
            if (prev->freeIndex != NONE)
            {
                // The list is chosen by size, so the previous block must leave its list before
                // Merge enlarges it. The merged block is then listed under its new size.
                freeBlocks.Remove(ref this, prev);
                pointer.offset = header->prev;
                Merge(pointer, prev, header);
                header = prev;
            }
        }
        freeBlocks.Add(header, pointer);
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
        // Alloc and Free below take the lock themselves and would spin forever if it were still
        // held.
        lockSpinner.Unlock();
        pointer = new safe_ptr(GetPtr(memPtr));
        if (fits)
            return memPtr;

        var source = pointer;
        var moved = Alloc(size, out pointer);
        // Has to happen before Free, after which another allocation can get the old bytes.
        Cuts._memcpy(source.ptr, pointer.ptr, oldSize);
        Free(memPtr);
        return moved;
    }

    readonly BlockHeader* HeaderAt(uint zoneId, uint offset) => (BlockHeader*)(zones[zoneId]->data + offset);

    void Split(MemPtr pointer, uint size)
    {
        var header = Header(pointer);
        // A smaller remainder stays part of the block, which is then larger than requested. The
        // sum has 64 bits so that it can't wrap.
        if (header->size > (ulong)size + minRemainder)
        {
            uint restOffset = pointer.offset + headerSize + size;
            var rest = HeaderAt(pointer.zoneId, restOffset);
            rest->prev = pointer.offset;
            rest->next = header->next;
            rest->size = header->size - size - headerSize;
            if (header->next != NONE)
                HeaderAt(pointer.zoneId, header->next)->prev = restOffset;
            header->next = restOffset;
            header->size = size;
            freeBlocks.Add(rest, new MemPtr(pointer.zoneId, restOffset));
        }
        Touch(pointer, header);
    }

    bool GrowInPlace(MemPtr pointer, BlockHeader* header, uint delta)
    {
        if (header->next == NONE)
            return false;
        var next = HeaderAt(pointer.zoneId, header->next);
        // Taking over the next block also gains the space of its header, so headerSize counts as
        // available.
        if (next->freeIndex == NONE || delta > (ulong)next->size + headerSize)
            return false;

        // Too little would remain for a block of its own, so the next block is taken over
        // completely.
        if ((ulong)delta + minRemainder >= next->size)
        {
            MergeWithNext(pointer, header, next);
            Touch(pointer, header);
            return true;
        }

        freeBlocks.Remove(ref this, next);
        uint restOffset = header->next + delta;
        // Both values are read before the new header is written, because the old and the new
        // header overlap if delta is less than headerSize.
        uint after = next->next;
        uint restSize = next->size - delta;
        var rest = HeaderAt(pointer.zoneId, restOffset);
        rest->prev = pointer.offset;
        rest->next = after;
        rest->size = restSize;
        header->next = restOffset;
        header->size += delta;
        if (after != NONE)
            HeaderAt(pointer.zoneId, after)->prev = restOffset;
        freeBlocks.Add(rest, new MemPtr(pointer.zoneId, restOffset));
        Touch(pointer, header);
        return true;
    }

    /// <summary>Merges the block with the free one after it.</summary>
    void MergeWithNext(MemPtr pointer, BlockHeader* header, BlockHeader* next)
    {
        // Must come before Merge, which overwrites the freeIndex that Remove needs to find the
        // list entry.
        freeBlocks.Remove(ref this, next);
        Merge(pointer, header, next);
    }

    readonly void Merge(MemPtr pointer, BlockHeader* header, BlockHeader* next)
    {
        next->freeIndex = mergedMarker;
        // The absorbed header becomes usable space: 40 bytes that absorb 60 give 100 + headerSize.
        header->size += next->size + headerSize;
        header->next = next->next;
        if (header->next != NONE)
            HeaderAt(pointer.zoneId, header->next)->prev = pointer.offset;
    }

    /// <summary>Marks the bytes of the block and the following header as possibly not zero.</summary>
    readonly void Touch(MemPtr pointer, BlockHeader* header)
    {
        var zone = zones[pointer.zoneId];
        uint end = pointer.offset + headerSize + header->size;
        // Split and GrowInPlace may just have written the following header. CopyZone only copies
        // bytes below zeroedFrom, so a mark that is too low would lose data in the copy.
        if (header->next != NONE)
            end += headerSize;
        if (end > zone->zeroedFrom)
            zone->zeroedFrom = end;
    }
}
