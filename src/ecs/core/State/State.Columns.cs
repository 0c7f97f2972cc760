namespace Loam.ECS;

// Slots of the component storages. Values never move while a system runs: a storage that is full gets a further block,
// and Merge joins the blocks when no reference is held any more.
public unsafe partial class State
{
    const int wordCount = ComponentTypesRegistry.maxTypes / 64;

    // Pinned, so that the address stays good as long as this object lives.
    readonly Column[] columnTable = GC.AllocateArray<Column>(ComponentTypesRegistry.maxTypes, pinned: true);
    readonly ManagedValues?[] managed = new ManagedValues?[ComponentTypesRegistry.maxTypes];
    readonly StateArray<ulong>[] typesOfEntity = new StateArray<ulong>[wordCount];

    Column* columns;
    ushort* versions;
    StateArray<ColumnHeader> headers;
    StateList<int> grown;

    /// <summary>Joins storages that grew. References from before are no longer good.</summary>
    internal void Merge()
    {
        if (grown.count == 0)
            return;
        foreach (int typeId in grown.span)
            MergeColumn(ComponentTypesRegistry.Get(typeId));
        grown.count = 0;
    }

    /// <summary>Whether the entity has the component, by type number.</summary>
    public bool HasDataBit(in Entity entity, int typeId) => SlotOf(typeId, entity.id) != 0;

    /// <summary>Appends the numbers of all components of the entity in ascending order.</summary>
    public void CollectTypes(in Entity entity, ICollection<int> into)
    {
        for (int word = 0; word < wordCount; word++)
        {
            if (entity.id >= typesOfEntity[word].length)
                continue;
            for (ulong bits = typesOfEntity[word].data[entity.id]; bits != 0; bits &= bits - 1)
                into.Add(word * 64 + System.Numerics.BitOperations.TrailingZeroCount(bits));
        }
    }

    internal bool HasAnyWith(int typeId)
    {
        foreach (int id in storage.GetAlive())
            if (SlotOf(typeId, id) != 0)
                return true;
        return false;
    }

    /// <param name="counted">A bit for each type that counts.</param>
    bool HasAnyComponent(int id, ulong[] counted)
    {
        for (int word = 0; word < wordCount; word++)
            if (id < typesOfEntity[word].length && (typesOfEntity[word].data[id] & counted[word]) != 0)
                return true;
        return false;
    }

    /// <summary>For tags 1, if the entity has it.</summary>
    int SlotOf(int typeId, int id)
    {
        ref var column = ref columns[typeId];
        if (column.bits != null)
            return (uint)id < column.bitsLength ? (int)(column.bits[id] >> typeId & 1) : 0;
        return (uint)id < column.slotsLength ? column.slots[id] : SlotBeyond(typeId, id);
    }

    /// <summary>Gives the entity an empty slot for the component, which it must not have yet.</summary>
    int TakeSlot(ComponentType type, int id)
    {
        if (!allocator.isValid)
            throw new ObjectDisposedException(nameof(State), $"{type} cannot be set: the state has been released.");
        if (storage.GetEntityById(id).IsEmpty())
            throw new ArgumentException($"{type} cannot be set: there has never been an entity {id}.");
        headers.Grow(ref allocator, type.id + 1);
        ref var header = ref headers.data[type.id];
        int slot = 1;
        if (!type.isTag)
        {
            slot = header.firstFree;
            if (slot == 0)
            {
                if (header.highest == header.capacity)
                    AddBlock(type);
                slot = ++header.highest;
                Owner(type, slot) = id;
            }
            else
            {
                ref int owner = ref Owner(type, slot);
                header.firstFree = ~owner;
                owner = id;
            }
            ref var column = ref columns[type.id];
            if (column.slots != column.table)
                MakeLookup(type.id);
            else if ((uint)id >= column.slotsLength)
                WidenLookup(ref column);
            column.slots[id] = (ushort)slot;
        }
        ref var types = ref typesOfEntity[type.id >> 6];
        var before = types.data;
        types.Grow(ref allocator, id + 1);
        // A tag may have been registered after the row has last grown.
        if (types.data != before || type.isTag && columns[type.id].bits == null)
            BindTags(type.id >> 6);
        types.data[id] |= 1ul << (type.id & 63);
        return slot;
    }

    /// <summary>Clears the value and takes the slot from the entity.</summary>
    void ReleaseSlot(ComponentType type, int id, int slot)
    {
        typesOfEntity[type.id >> 6].data[id] &= ~(1ul << (type.id & 63));
        if (type.isTag)
            return;
        columns[type.id].slots[id] = 0;
        new Span<byte>(ValueAt(type, slot), type.size).Clear();
        ref var header = ref headers.data[type.id];
        Owner(type, slot) = ~header.firstFree;
        header.firstFree = slot;
    }

    byte* ValueAt(ComponentType type, int slot)
    {
        ref var column = ref columns[type.id];
        if (slot <= column.readable)
            return column.values + (long)slot * type.size;
        var block = BlockOf(type, slot);
        return (byte*)(block + 1) + (long)(slot - block->first) * type.size;
    }

    ref int Owner(ComponentType type, int slot)
    {
        var block = BlockOf(type, slot);
        return ref ((int*)((byte*)(block + 1) + ColumnBlock.OwnersAt(type, block->capacity)))[slot - block->first];
    }

    ref ushort VersionAt(ComponentType type, int slot)
    {
        var block = BlockOf(type, slot);
        return ref ((ushort*)((byte*)(block + 1) + ColumnBlock.VersionsAt(type, block->capacity)))[slot - block->first];
    }

    ColumnBlock* BlockOf(ComponentType type, int slot)
    {
        ref var header = ref headers.data[type.id];
        var block = (ColumnBlock*)allocator.GetPtr(header.lastBlock);
        if (slot >= block->first)
            return block;
        block = (ColumnBlock*)allocator.GetPtr(header.block);
        while (slot >= block->first + block->capacity)
            block = (ColumnBlock*)allocator.GetPtr(block->next);
        return block;
    }

    void AddBlock(ComponentType type)
    {
        ref var header = ref headers.data[type.id];
        int capacity = header.capacity == 0 ? (type.size > 64 ? 1 : 4) : Math.Max(4, StateArray.NextLength(header.capacity, 0) - header.capacity);
        if (header.capacity + capacity > ushort.MaxValue)
            capacity = ushort.MaxValue - header.capacity;
        if (capacity == 0)
            throw new InvalidOperationException($"More than {ushort.MaxValue} entities have a {type}.");
        var place = MakeBlock(type, header.capacity + 1, capacity);
        if (header.block.IsValid)
        {
            if (header.block == header.lastBlock)
                grown.Add(ref allocator, type.id);
            ((ColumnBlock*)allocator.GetPtr(header.lastBlock))->next = place;
        }
        else
        {
            header.block = place;
        }
        header.lastBlock = place;
        header.capacity += capacity;
        BindColumn(type.id);
    }

    MemPtr MakeBlock(ComponentType type, int first, int capacity)
    {
        uint size = ColumnBlock.SizeFor(type, capacity);
        var place = allocator.Alloc(size);
        var block = (ColumnBlock*)allocator.GetPtr(place);
        Cuts._memclear(block, size);
        block->first = first;
        block->capacity = capacity;
        return place;
    }

    void MergeColumn(ComponentType type)
    {
        ref var header = ref headers.data[type.id];
        var joined = MakeBlock(type, 1, header.capacity);
        var target = (ColumnBlock*)allocator.GetPtr(joined);
        for (var place = header.block; place.IsValid; )
        {
            var block = (ColumnBlock*)allocator.GetPtr(place);
            CopyPart(block, target, 0, 0, type.size);
            CopyPart(block, target, ColumnBlock.OwnersAt(type, block->capacity), ColumnBlock.OwnersAt(type, target->capacity), sizeof(int));
            if (type.isVersioned)
                CopyPart(block, target, ColumnBlock.VersionsAt(type, block->capacity), ColumnBlock.VersionsAt(type, target->capacity), sizeof(ushort));
            var next = block->next;
            allocator.Free(place);
            place = next;
        }
        header.block = header.lastBlock = joined;
        BindColumn(type.id);
    }

    static void CopyPart(ColumnBlock* from, ColumnBlock* to, int fromAt, int toAt, int stride) =>
        Cuts._memcpy((byte*)(from + 1) + fromAt, (byte*)(to + 1) + toAt + (long)(from->first - 1) * stride, (long)from->capacity * stride);

    void BindColumn(int typeId)
    {
        ref var header = ref headers.data[typeId];
        ref var column = ref columns[typeId];
        var type = ComponentTypesRegistry.Get(typeId);
        var block = (ColumnBlock*)allocator.GetPtr(header.block);
        column.values = (byte*)(block + 1) - type.size;
        column.readable = (uint)block->capacity;
        column.writable = type.isVersioned || !type.isInHash ? 0 : column.readable;
    }

    /// <summary>Tags of this word find their bits again.</summary>
    void BindTags(int word)
    {
        ref var rows = ref typesOfEntity[word];
        int end = Math.Min(ComponentTypesRegistry.count, (word + 1) * 64);
        for (int typeId = word * 64; typeId < end; typeId++)
        {
            if (!ComponentTypesRegistry.Get(typeId).isTag)
                continue;
            columns[typeId].bits = rows.data;
            columns[typeId].bitsLength = (uint)rows.length;
        }
    }

    void CopyColumns(State other)
    {
        headers = other.headers;
        grown = other.grown;
        other.typesOfEntity.CopyTo(typesOfEntity, 0);
        headers.Rebind(ref allocator);
        grown.Rebind(ref allocator);
        for (int word = 0; word < wordCount; word++)
            typesOfEntity[word].Rebind(ref allocator);
        int count = ComponentTypesRegistry.count;
        ForgetColumns(count);
        for (int i = 0; i < Math.Min(count, headers.length); i++)
        {
            if (!headers.data[i].block.IsValid)
                continue;
            BindColumn(i);
            if (isSimulated)
                MakeLookup(i);
            else
                columns[i].slotsLength = 0;
        }
        for (int word = 0; word < wordCount; word++)
            if (typesOfEntity[word].length > 0)
                BindTags(word);
        for (int i = 0; i < count; i++)
        {
            if (other.managed[i] is { } source)
                (managed[i] ??= ComponentTypesRegistry.Get(i).MakeManagedValues()!).CopyFrom(source);
            else
                managed[i] = null;
        }
    }

    void ClearColumns()
    {
        headers = default;
        grown = default;
        Array.Clear(typesOfEntity);
        isSimulated = false;
        FreeLookups();
        ForgetColumns(columnTable.Length);
        Array.Clear(managed);
        versions = null;
    }

    internal void BindVersions(ushort* address) => versions = address;
}
