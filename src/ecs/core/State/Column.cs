namespace Loam.ECS;

/// <summary>
/// Where the values of one component type lie right now. One for each type and state; made anew from the
/// <see cref="ColumnHeader"/> after each copy of the state, so that no machine address is ever part of it.
/// </summary>
// PERF: 64 bytes, so that the address follows from a shift and all that a read needs comes with one line of the cache.
unsafe struct Column
{
    /// <summary>
    /// Slot by entity id; 0 where the entity lacks the component. Either <see cref="table"/> or, while nobody has the
    /// component, <see cref="State.nowhere"/>.
    /// </summary>
    public ushort* slots;

    /// <summary>Slot 0 lies here and stays empty: it is what entities without the component read.</summary>
    public byte* values;

    /// <summary>0 until somebody asks for a slot in a state that is only kept. No entity beyond it has the component.</summary>
    public uint slotsLength;

    /// <summary>Highest slot that can be read at <see cref="values"/>. Those above lie in blocks added since the last merge.</summary>
    public uint readable;

    /// <summary>Like <see cref="readable"/>, but 0 for types whose writes need more than the value.</summary>
    public uint writable;

    /// <summary>Memory for slots. It stays with this object from one copy to the next.</summary>
    public ushort* table;

    /// <summary>The blocks added since the last merge, each twice as long as the one before. Kept like <see cref="table"/>.</summary>
    public ColumnBlock** further;

    public uint tableLength;

    /// <summary>The first of the further blocks has two to the power of this slots.</summary>
    public byte furtherBits;

    /// <summary>Some of the components may go when their time is up.</summary>
    public bool hasTimers;

    /// <summary>While a state is copied: the lookup shows the new owners already.</summary>
    public bool isLookupDone;
}

/// <summary>The part of a component storage that belongs to the state's memory.</summary>
unsafe struct ColumnHeader
{
    /// <summary>First of a chain of <see cref="ColumnBlock"/>.</summary>
    public MemPtr block;
    public MemPtr lastBlock;

    public int capacity;
    public int highest;
    public int firstFree;
}

/// <summary>
/// Head of a block of values. Behind it lie the values, the entity id of each slot and, for versioned types, the tick of
/// each slot's last write. The first block begins with slot 0, which nobody owns.
/// </summary>
unsafe struct ColumnBlock
{
    public MemPtr next;
    public int first;
    public int capacity;

    public static uint SizeFor(ComponentType type, int capacity) =>
        checked((uint)(sizeof(ColumnBlock) + VersionsAt(type, capacity) + (type.isVersioned ? capacity * sizeof(ushort) : 0)));

    public static int OwnersAt(ComponentType type, int capacity) => (capacity * type.size + 3) & ~3;

    public static int VersionsAt(ComponentType type, int capacity) => OwnersAt(type, capacity) + capacity * sizeof(int);
}
