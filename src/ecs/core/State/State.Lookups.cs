namespace Loam.ECS;

// Tables that find an entity's slot in a component storage. They follow from the owners of the slots, so they are no part of
// the state's memory. A state that is simulated always has them all; one that is only kept makes those that somebody reads.
// PERF: they took a third of the memory of 500 fighters, in each of the kept states.
public unsafe partial class State
{
    /// <summary>The slots of a component that nobody has.</summary>
    internal static readonly ushort* nowhere = Cuts._makeArray<ushort>(nowhereLength, clearMemory: true);

    const int nowhereLength = ushort.MaxValue + 1;

    readonly Lock lookupGate = new();
    bool isSimulated;

    /// <summary>For an id behind the end of the lookup, which a kept state may not have made yet.</summary>
    int SlotBeyond(int typeId, int id)
    {
        ref var column = ref columns[typeId];
        if (column.slotsLength > 0)
            return 0;
        lock (lookupGate)
            if (column.slotsLength == 0)
                MakeLookup(typeId);
        return (uint)id < column.slotsLength ? column.slots[id] : 0;
    }

    void MakeLookup(int typeId)
    {
        ref var column = ref columns[typeId];
        uint length = storage.idsLength;
        if (column.tableLength < length)
        {
            Cuts._free(column.table);
            column.table = Cuts._makeArray<ushort>(length, clearMemory: false);
            column.tableLength = length;
        }
        Cuts._memclear(column.table, length * sizeof(ushort));
        var type = ComponentTypesRegistry.Get(typeId);
        ref var header = ref headers.data[typeId];
        for (var place = header.block; place.IsValid; )
        {
            var block = (ColumnBlock*)allocator.GetPtr(place);
            int* owners = (int*)((byte*)(block + 1) + ColumnBlock.OwnersAt(type, block->capacity));
            // Free slots name the next free one, as a negative number.
            for (int slot = block->first, end = Math.Min(header.highest + 1, slot + block->capacity); slot < end; slot++, owners++)
                if (*owners >= 0)
                    column.table[*owners] = (ushort)slot;
            place = block->next;
        }
        column.slots = column.table;
        Volatile.Write(ref column.slotsLength, length);
    }

    /// <summary>Makes room for all ids that there are now.</summary>
    void WidenLookup(ref Column column)
    {
        uint length = storage.idsLength;
        if (column.tableLength < length)
            Cuts._resizeArray(ref column.table, ref column.tableLength, length * 2);
        Cuts._memclear(column.table + column.slotsLength, (length - column.slotsLength) * sizeof(ushort));
        column.slots = column.table;
        column.slotsLength = length;
    }

    void SetSimulated(bool value)
    {
        if (isSimulated == value)
            return;
        isSimulated = value;
        for (int i = 0; i < headers.length; i++)
        {
            if (!headers.data[i].block.IsValid)
                continue;
            if (value)
                MakeLookup(i);
            else
                columns[i].slotsLength = 0;
        }
        if (!value)
            FreeLookups();
    }

    /// <summary>Nobody has any component. Memory of lookups stays for the next ones.</summary>
    void ForgetColumns(int count)
    {
        for (int i = 0; i < count; i++)
            columns[i] = new Column
            {
                slots = nowhere,
                slotsLength = nowhereLength,
                table = columns[i].table,
                tableLength = columns[i].tableLength,
            };
    }

    void FreeLookups()
    {
        for (int i = 0; i < columnTable.Length; i++)
        {
            Cuts._free(columns[i].table);
            columns[i].table = null;
            columns[i].tableLength = 0;
        }
    }
}
