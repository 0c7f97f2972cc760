using System.Numerics;

namespace Loam.ECS;

// Lookup tables from an entity to its slot in a component storage. They are derived from the owners of the slots, so they aren't part of the state's memory.
// A simulated state always has all of them, a stored one only creates those that are read. PERF: they took a third of the memory of 500 fighters, in each
// stored state.
public unsafe partial class State
{
    /// <summary>The slots of a component that no entity has.</summary>
    internal static readonly ushort* emptyLookup = Cuts._makeArray<ushort>(emptyLookupLength, clearMemory: true);

    /// <summary>The empty value of all components that no entity has.</summary>
    static readonly byte* nothing = Cuts._makeArray<byte>(ComponentTypesRegistry.maxSize, clearMemory: true);

    const int emptyLookupLength = ushort.MaxValue + 1;

    readonly Lock lookupGate = new();
    bool isSimulated;

    /// <summary>For an id after the end of the lookup, which a stored state may not have created yet.</summary>
    int FindSlotBeyondLookup(int typeId, int id)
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
        for (var pointer = header.block; pointer.IsValid; )
        {
            var block = (ColumnBlock*)allocator.GetPtr(pointer);
            int* owners = OwnersOf(type, block);
            // A free slot contains the next free one as a negative number.
            for (int slot = block->first, end = Math.Min(header.highest + 1, slot + block->capacity); slot < end; slot++, owners++)
                if (*owners >= 0)
                    column.table[*owners] = (ushort)slot;
            pointer = block->next;
        }
        column.slots = column.table;
        Volatile.Write(ref column.slotsLength, length);
    }

    /// <summary>
    /// Updates the lookups to those of a state that will be copied into this one. Between nearby ticks, most components have the same owners.
    /// </summary>
    // PERF: creating all of them again took as long as copying the state of 500 fighters.
    void FollowLookups(State other)
    {
        for (int word = 0; word < wordCount; word++)
        for (ulong bits = storedTypes[word] & other.storedTypes[word]; bits != 0; bits &= bits - 1)
            FollowLookup(other, word * 64 + BitOperations.TrailingZeroCount(bits));
    }

    void FollowLookup(State other, int typeId)
    {
        ref var old = ref headers.data[typeId];
        ref var next = ref other.headers.data[typeId];
        ref var column = ref columns[typeId];
        // Storages only have additional blocks while a system runs.
        if (old.block != old.lastBlock || next.block != next.lastBlock)
            return;
        if (column.slotsLength < other.storage.idsLength)
            WidenLookup(ref column, other.storage.idsLength);
        var type = ComponentTypesRegistry.Get(typeId);
        FollowOwners(
            column.table,
            new ReadOnlySpan<int>(OwnersOf(type, (ColumnBlock*)allocator.GetPtr(old.block)), old.highest + 1),
            new ReadOnlySpan<int>(OwnersOf(type, (ColumnBlock*)other.allocator.GetPtr(next.block)), next.highest + 1)
        );
        column.isLookupDone = true;
    }

    static void FollowOwners(ushort* table, ReadOnlySpan<int> before, ReadOnlySpan<int> after)
    {
        int common = Math.Min(before.Length, after.Length),
            first = before.CommonPrefixLength(after);
        for (int slot = first; (slot += before[slot..common].CommonPrefixLength(after[slot..common])) < common; slot++)
            if (before[slot] >= 0)
                table[before[slot]] = 0;
        for (int slot = common; slot < before.Length; slot++)
            if (before[slot] >= 0)
                table[before[slot]] = 0;
        for (int slot = first; (slot += before[slot..common].CommonPrefixLength(after[slot..common])) < common; slot++)
            if (after[slot] >= 0)
                table[after[slot]] = (ushort)slot;
        for (int slot = common; slot < after.Length; slot++)
            if (after[slot] >= 0)
                table[after[slot]] = (ushort)slot;
    }

    /// <summary>Makes room for this many ids.</summary>
    static void WidenLookup(ref Column column, uint length)
    {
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

    /// <summary>Resets all components. The memory of the lookups is reused.</summary>
    void ForgetColumns(int count)
    {
        for (int i = 0; i < count; i++)
            ForgetColumn(i);
    }

    void ForgetColumn(int typeId)
    {
        ref var column = ref columns[typeId];
        column = new Column
        {
            slots = emptyLookup,
            slotsLength = emptyLookupLength,
            values = nothing,
            table = column.table,
            tableLength = column.tableLength,
            extraBlocks = column.extraBlocks,
        };
        managed[typeId] = null;
    }

    void FreeLookups()
    {
        for (int i = 0; i < columnTable.Length; i++)
        {
            Cuts._free(columns[i].table);
            Cuts._free(columns[i].extraBlocks);
            columns[i].table = null;
            columns[i].extraBlocks = null;
            columns[i].tableLength = 0;
        }
    }
}
