namespace Loam.ECS;

// Archetypes: one for each set of component types and path on which entities came to it. The paths fix the order of
// enumeration, so two archetypes may well hold the same types.
public sealed unsafe partial class FiltersArchetypeStorage
{
    struct Archetype
    {
        public IdList types;
        public IdList entities;
    }

    /// <summary>A move that waits until no enumeration is open.</summary>
    struct Request
    {
        public Entity entity;
        public int filterTypeId;
        public bool isRemoval;
    }

    StateList<Archetype> archetypes;
    StateList<Request> requests;

    /// <summary>Archetype reached from (archetype, type, added or removed), plus one.</summary>
    StateIndex edges;

    /// <summary>Moves the entity to the archetype that has the type as well, now or when all enumerations have closed.</summary>
    internal void Set(in Entity entity, int filterTypeId)
    {
        if (forEachMode > 0)
            requests.Add(ref state.allocator, new Request { entity = entity, filterTypeId = filterTypeId });
        else
            Move(entity.id, filterTypeId, isRemoval: false);
    }

    internal void Remove(in Entity entity, int filterTypeId)
    {
        if (forEachMode > 0)
            requests.Add(ref state.allocator, new Request { entity = entity, filterTypeId = filterTypeId, isRemoval = true });
        else
            Move(entity.id, filterTypeId, isRemoval: true);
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
        if (TypesOf(from).Contains(filterTypeId) != isRemoval)
        {
            known = from + 1;
            return from;
        }
        int to = isRemoval ? FindWithout(from, filterTypeId) : -1;
        if (to < 0)
        {
            to = AddArchetype(from, filterTypeId, isRemoval);
            // The way back is known from the start. The first lookup's reference ends here.
            edges.GetOrAdd(ref state.allocator, EdgeKey(to, filterTypeId, !isRemoval), out _) = from + 1;
        }
        edges.GetOrAdd(ref state.allocator, EdgeKey(from, filterTypeId, isRemoval), out _) = to + 1;
        return to;
    }

    static ulong EdgeKey(int archetype, int filterTypeId, bool isRemoval) =>
        (ulong)(uint)archetype << 32 | (uint)filterTypeId << 1 | (isRemoval ? 1u : 0u) | 1ul << 31;

    /// <summary>The first archetype that has all types of the other one but this.</summary>
    int FindWithout(int other, int filterTypeId)
    {
        var wanted = TypesOf(other);
        for (int i = 0; i < archetypes.count; i++)
        {
            var types = TypesOf(i);
            if (types.Length == wanted.Length - 1 && !types.Contains(filterTypeId) && HasAllBut(types, wanted, filterTypeId))
                return i;
        }
        return -1;
    }

    static bool HasAllBut(ReadOnlySpan<int> types, ReadOnlySpan<int> wanted, int left)
    {
        foreach (int type in wanted)
            if (type != left && !types.Contains(type))
                return false;
        return true;
    }

    int AddArchetype(int from, int filterTypeId, bool isRemoval)
    {
        Archetype added = default;
        for (int i = 0; i < archetypes.data[from].types.count; i++)
        {
            int type = TypesOf(from)[i];
            if (type != filterTypeId)
                added.types.Add(ref state.allocator, type);
        }
        if (!isRemoval)
            added.types.Add(ref state.allocator, filterTypeId);
        archetypes.Add(ref state.allocator, added);
        return archetypes.count - 1;
    }

    ReadOnlySpan<int> TypesOf(int archetype) => archetypes.data[archetype].types.Span(ref state.allocator);

    void Enter(int id, int archetype)
    {
        if (archetypes.count == 0)
            archetypes.Add(ref state.allocator, default);
        ref var entities = ref archetypes.data[archetype].entities;
        ref var record = ref records.data[id];
        record.archetype = archetype;
        record.position = entities.count;
        entities.Add(ref state.allocator, id);
    }

    void Leave(int id)
    {
        ref var record = ref records.data[id];
        ref var entities = ref archetypes.data[record.archetype].entities;
        int last = entities.Data(ref state.allocator)[entities.count - 1];
        entities.RemoveAtSwapBack(ref state.allocator, record.position);
        records.data[last].position = record.position;
    }

    void CopyArchetypes(FiltersArchetypeStorage other)
    {
        archetypes = other.archetypes;
        requests = other.requests;
        edges = other.edges;
        matches = other.matches;
        testedArchetypes = other.testedArchetypes;
    }

    void RebindArchetypes()
    {
        ref var allocator = ref state.allocator;
        archetypes.Rebind(ref allocator);
        requests.Rebind(ref allocator);
        edges.Rebind(ref allocator);
        matches.Rebind(ref allocator);
    }

    void ClearArchetypes()
    {
        archetypes = default;
        requests = default;
        edges = default;
        matches = default;
        testedArchetypes = 0;
    }
}
