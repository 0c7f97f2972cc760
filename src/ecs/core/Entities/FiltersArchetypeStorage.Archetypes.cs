namespace Loam.ECS;

// Archetypes: one for each set of component types and each order in which entities got them. The order determines that of enumerations, so two archetypes can
// have the same types. A long battle has thousands, most of them empty.
public sealed unsafe partial class FiltersArchetypeStorage
{
    /// <summary>A move that is delayed until no enumeration is open.</summary>
    struct Request
    {
        public Entity entity;
        public int filterTypeId;
        public bool isRemoval;
    }

    /// <summary>The entities of each archetype.</summary>
    StateList<IdList> archetypes;

    /// <summary>The types of each archetype.</summary>
    BitRows types;

    /// <summary>A single row with the archetypes that contain entities.</summary>
    BitRows nonEmpty;

    /// <summary>The first archetype with a set of types plus one, by the hash of the set.</summary>
    StateIndex archetypeOfSet;

    /// <summary>The archetype that is reached from (archetype, type, added or removed), plus one.</summary>
    StateIndex edges;
    StateList<Request> requests;

    /// <summary>Moves the entity to the archetype that also has this type, immediately or when all enumerations have ended.</summary>
    internal void Set(int id, int filterTypeId) => Change(id, filterTypeId, isRemoval: false);

    /// <inheritdoc cref="Set"/>
    internal void Remove(int id, int filterTypeId) => Change(id, filterTypeId, isRemoval: true);

    void Change(int id, int filterTypeId, bool isRemoval)
    {
        if (forEachMode > 0)
            requests.Add(
                ref state.allocator,
                new Request
                {
                    entity = GetEntityById(id),
                    filterTypeId = filterTypeId,
                    isRemoval = isRemoval,
                }
            );
        else
            Move(id, filterTypeId, isRemoval);
    }

    void ApplyAllRequests()
    {
        for (int i = 0; i < requests.count; i++)
        {
            var request = requests.data[i];
            if (!request.entity.IsEmpty() && IsAlive(request.entity.id, request.entity.generation))
                Move(request.entity.id, request.filterTypeId, request.isRemoval);
        }
        requests.count = 0;
    }

    void Move(int id, int filterTypeId, bool isRemoval)
    {
        // A free id isn't in any archetype, but it can still be written through an old entity.
        if (records.data[id].isRemoved)
            return;
        int from = records.data[id].archetype;
        int to = Follow(from, filterTypeId, isRemoval);
        if (to == from)
            return;
        Leave(id);
        Enter(id, to);
    }

    int Follow(int from, int filterTypeId, bool isRemoval)
    {
        ref int known = ref edges.GetOrAdd(ref state.allocator, EdgeKey(from, filterTypeId, isRemoval), out _);
        if (known != 0)
            return known - 1;
        if (types.Has(from, filterTypeId) != isRemoval)
        {
            known = from + 1;
            return from;
        }
        int to = AddArchetype(from, filterTypeId, isRemoval, out bool isNew);
        // The reverse edge is known immediately. Adding it invalidates the first reference.
        if (isNew)
            edges.GetOrAdd(ref state.allocator, EdgeKey(to, filterTypeId, !isRemoval), out _) = from + 1;
        edges.GetOrAdd(ref state.allocator, EdgeKey(from, filterTypeId, isRemoval), out _) = to + 1;
        return to;
    }

    static ulong EdgeKey(int archetype, int filterTypeId, bool isRemoval) =>
        (ulong)(uint)archetype << 32 | (uint)filterTypeId << 1 | (isRemoval ? 1u : 0u) | 1ul << 31;

    /// <summary>
    /// Adds the archetype that differs by one type. A removal reuses the first archetype with the same types if there is one; an addition doesn't.
    /// </summary>
    int AddArchetype(int from, int filterTypeId, bool isRemoval, out bool isNew)
    {
        int added = MakeArchetype();
        var row = types.Row(added);
        types.Row(from).CopyTo(row);
        types.Set(added, filterTypeId, !isRemoval);
        ref int first = ref archetypeOfSet.GetOrAdd(ref state.allocator, HashOf(row), out bool isFirst);
        if (isFirst)
            first = added + 1;
        isNew = isFirst || !isRemoval || !types.Row(first - 1).SequenceEqual(row);
        if (isNew)
            return added;
        row.Clear();
        archetypes.count--;
        return first - 1;
    }

    int MakeArchetype()
    {
        archetypes.Add(ref state.allocator, default);
        types.Grow(ref state.allocator, archetypes.count, state.world!.filterTypeCount);
        nonEmpty.Grow(ref state.allocator, 1, archetypes.count);
        return archetypes.count - 1;
    }

    /// <summary>Computes the same hash for rows of any length.</summary>
    static ulong HashOf(ReadOnlySpan<ulong> set)
    {
        ulong hash = 0;
        for (int i = 0; i < set.Length; i++)
            if (set[i] != 0)
                hash += (set[i] ^ (ulong)i << 56) * 0x9E3779B97F4A7C15ul ^ set[i] >> 31;
        return hash | 1;
    }

    void Enter(int id, int archetype)
    {
        ref var entities = ref archetypes.data[archetype];
        if (entities.count == 0)
            nonEmpty.Set(0, archetype, true);
        ref var record = ref records.data[id];
        record.archetype = archetype;
        record.position = entities.count;
        entities.Add(ref state.allocator, id);
    }

    void Leave(int id)
    {
        ref var record = ref records.data[id];
        ref var entities = ref archetypes.data[record.archetype];
        int last = entities.Data(ref state.allocator)[entities.count - 1];
        entities.RemoveAtSwapBack(ref state.allocator, record.position);
        records.data[last].position = record.position;
        if (entities.count == 0)
            nonEmpty.Set(0, record.archetype, false);
    }

    internal void MeasureMemory(List<(string what, long bytes)> into)
    {
        into.Add(("entities", (long)records.length * (sizeof(EntityRecord) + sizeof(ushort) + 2 * sizeof(int))));
        into.Add(("archetypes", types.bytes + matches.bytes + (archetypeOfSet.capacity + edges.capacity) * StateIndex.bytesPerSlot));
        foreach (ref var entities in archetypes.span)
            into[^1] = (into[^1].what, into[^1].bytes + sizeof(IdList) + entities.bytes);
    }

    void CopyArchetypes(FiltersArchetypeStorage other)
    {
        archetypes = other.archetypes;
        types = other.types;
        nonEmpty = other.nonEmpty;
        archetypeOfSet = other.archetypeOfSet;
        edges = other.edges;
        requests = other.requests;
        matches = other.matches;
        testedArchetypes = other.testedArchetypes;
        testedFilters = other.testedFilters;
    }

    void RebindArchetypes()
    {
        ref var allocator = ref state.allocator;
        archetypes.Rebind(ref allocator);
        types.Rebind(ref allocator);
        nonEmpty.Rebind(ref allocator);
        archetypeOfSet.Rebind(ref allocator);
        edges.Rebind(ref allocator);
        requests.Rebind(ref allocator);
        matches.Rebind(ref allocator);
    }

    void ClearArchetypes()
    {
        archetypes = default;
        types = nonEmpty = matches = default;
        archetypeOfSet = edges = default;
        requests = default;
        testedArchetypes = testedFilters = 0;
    }
}
