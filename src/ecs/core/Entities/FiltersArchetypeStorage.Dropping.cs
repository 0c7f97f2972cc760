using System.Numerics;

namespace Loam.ECS;

// Components that are added and removed in many different orders leave thousands of empty archetypes.
public sealed unsafe partial class FiltersArchetypeStorage
{
    const int alwaysKept = 256;

    int[] placesAfterDrop = [];

    /// <summary>
    /// Removes the empty archetypes once they are by far the majority. The others keep their order, and so do all enumerations. This only depends on the
    /// state, so all peers do it in the same tick.
    /// </summary>
    internal void DropEmptyArchetypes()
    {
        if (archetypes.count <= alwaysKept || forEachMode > 0 || requests.count > 0)
            return;
        int used = 0;
        foreach (ulong word in filled.Row(0))
            used += BitOperations.PopCount(word);
        if (archetypes.count <= alwaysKept + used * 4)
            return;
        if (placesAfterDrop.Length < archetypes.count)
            placesAfterDrop = new int[archetypes.count * 2];
        // The first archetype is that of entities without components.
        filled.Set(0, 0, true);
        int tested = 0;
        for (int filter = 0; filter < testedFilters; filter++)
            matches.KeepOnly(filter, filled.Row(0));
        int kept = MoveTogether(ref tested);
        for (int filter = 0; filter < testedFilters; filter++)
            matches.Renumber(filter, placesAfterDrop);
        filled.Renumber(0, placesAfterDrop);
        filled.Set(0, 0, archetypes.data[0].count > 0);
        (archetypes.count, testedArchetypes) = (kept, tested);
        RenumberEdges();
        firstOfSet.Clear();
        for (int i = 0; i < kept; i++)
        {
            ref int first = ref firstOfSet.GetOrAdd(ref state.allocator, HashOf(types.Row(i)), out bool isFirst);
            if (isFirst)
                first = i + 1;
        }
    }

    /// <summary>Stores the new index plus one of each archetype, or 0 if it is removed.</summary>
    int MoveTogether(ref int tested)
    {
        int kept = 0;
        for (int i = 0; i < archetypes.count; i++)
        {
            ref var entities = ref archetypes.data[i];
            if (!filled.Has(0, i))
            {
                placesAfterDrop[i] = 0;
                entities.Free(ref state.allocator);
                types.Row(i).Clear();
                continue;
            }
            tested += i < testedArchetypes ? 1 : 0;
            int to = kept++;
            placesAfterDrop[i] = kept;
            if (to == i)
                continue;
            foreach (int id in entities.Span(ref state.allocator))
                records.data[id].archetype = to;
            archetypes.data[to] = entities;
            types.Row(i).CopyTo(types.Row(to));
            types.Row(i).Clear();
        }
        return kept;
    }

    void RenumberEdges()
    {
        var before = edges;
        edges = default;
        for (int i = 0; i < before.capacity; i++)
        {
            if (!before.TryGetAt(i, out ulong key, out int value))
                continue;
            int from = placesAfterDrop[(int)(key >> 32)],
                to = placesAfterDrop[value - 1];
            if (from != 0 && to != 0)
                edges.GetOrAdd(ref state.allocator, (ulong)(uint)(from - 1) << 32 | (uint)key, out _) = to;
        }
        before.Free(ref state.allocator);
    }
}
