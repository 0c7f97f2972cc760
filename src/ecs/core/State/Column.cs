namespace Loam.ECS;

/// <summary>
/// Where the values of one component type lie right now. One for each type and state; made anew from the
/// <see cref="ColumnHeader"/> after each copy of the state, so that no machine address is ever part of it.
/// </summary>
unsafe struct Column
{
    /// <summary>
    /// Slot by entity id; 0 where the entity lacks the component. Either <see cref="table"/> or, while nobody has the
    /// component, <see cref="State.nowhere"/>.
    /// </summary>
    public ushort* slots;

    /// <summary>For tags: the row of bits by entity id in which the type has its own. A tag needs no more.</summary>
    // PERF: with slots of their own, tags took a quarter of the state of 500 fighters.
    public ulong* bits;

    /// <summary>Slot 1 lies one size behind this address.</summary>
    public byte* values;

    /// <summary>0 until somebody asks for a slot in a state that is only kept. No entity beyond it has the component.</summary>
    public uint slotsLength;

    public uint bitsLength;

    /// <summary>Highest slot that can be read at <see cref="values"/>. Those above lie in blocks added since the last merge.</summary>
    public uint readable;

    /// <summary>Like <see cref="readable"/>, but 0 for types whose writes need more than the value.</summary>
    public uint writable;

    /// <summary>Some of the components may go when their time is up.</summary>
    public bool hasTimers;

    /// <summary>Memory for slots. It stays with this object from one copy to the next.</summary>
    public ushort* table;
    public uint tableLength;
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
/// each slot's last write.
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
