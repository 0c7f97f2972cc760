using System.Numerics;

namespace Loam.ECS;

// Tables that find an entity's slot in a component storage. They follow from the owners of the slots, so they are no part of
// the state's memory. A state that is simulated always has them all; one that is only kept makes those that somebody reads.
// PERF: they took a third of the memory of 500 fighters, in each of the kept states.
public unsafe partial class State
{
    /// <summary>The slots of a component that nobody has.</summary>
    internal static readonly ushort* nowhere = Cuts._makeArray<ushort>(nowhereLength, clearMemory: true);

    /// <summary>The empty value of all components that nobody has.</summary>
    static readonly byte* nothing = Cuts._makeArray<byte>(ComponentTypesRegistry.largestSize, clearMemory: true);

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
            int* owners = OwnersOf(type, block);
            // Free slots name the next free one, as a negative number.
            for (int slot = block->first, end = Math.Min(header.highest + 1, slot + block->capacity); slot < end; slot++, owners++)
                if (*owners >= 0)
                    column.table[*owners] = (ushort)slot;
            place = block->next;
        }
        column.slots = column.table;
        Volatile.Write(ref column.slotsLength, length);
    }

    /// <summary>
    /// Changes the lookups to those of a state that is about to be copied into this one. Owners of most components are the
    /// same a few ticks apart.
    /// </summary>
    // PERF: to make them all anew took as long as copying the state of 500 fighters.
    void FollowLookups(State other)
    {
        for (int word = 0; word < wordCount; word++)
        for (ulong bits = stored[word] & other.stored[word]; bits != 0; bits &= bits - 1)
            FollowLookup(other, word * 64 + BitOperations.TrailingZeroCount(bits));
    }

    void FollowLookup(State other, int typeId)
    {
        ref var old = ref headers.data[typeId];
        ref var next = ref other.headers.data[typeId];
        ref var column = ref columns[typeId];
        // Some parts lie in further blocks only while a system runs.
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

    /// <summary>Makes room for so many ids.</summary>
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

    /// <summary>Nobody has any component. Memory of lookups stays for the next ones.</summary>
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
            slots = nowhere,
            slotsLength = nowhereLength,
            values = nothing,
            table = column.table,
            tableLength = column.tableLength,
            further = column.further,
        };
        managed[typeId] = null;
    }

    void FreeLookups()
    {
        for (int i = 0; i < columnTable.Length; i++)
        {
            Cuts._free(columns[i].table);
            Cuts._free(columns[i].further);
            columns[i].table = null;
            columns[i].further = null;
            columns[i].tableLength = 0;
        }
    }
}
