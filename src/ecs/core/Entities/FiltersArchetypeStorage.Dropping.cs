using System.Numerics;

namespace Loam.ECS;

// Components that are added and removed in many different orders leave thousands of empty archetypes.
public sealed unsafe partial class FiltersArchetypeStorage
{
    const int minKeptArchetypes = 256;

    int[] newIndices = [];

    /// <summary>
    /// Removes the empty archetypes once they are by far the majority. The others keep their order, and so do all enumerations. This only depends on the
    /// state, so all peers do it in the same tick.
    /// </summary>
    internal void DropEmptyArchetypes()
    {
        if (archetypes.count <= minKeptArchetypes || forEachMode > 0 || requests.count > 0)
            return;
        int used = 0;
        foreach (ulong word in nonEmpty.Row(0))
            used += BitOperations.PopCount(word);
        if (archetypes.count <= minKeptArchetypes + used * 4)
            return;
        if (newIndices.Length < archetypes.count)
            newIndices = new int[archetypes.count * 2];
        // The first archetype is that of entities without components.
        nonEmpty.Set(0, 0, true);
        int tested = 0;
        for (int filter = 0; filter < testedFilters; filter++)
            matches.KeepOnly(filter, nonEmpty.Row(0));
        int kept = Compact(ref tested);
        for (int filter = 0; filter < testedFilters; filter++)
            matches.Renumber(filter, newIndices);
        nonEmpty.Renumber(0, newIndices);
        nonEmpty.Set(0, 0, archetypes.data[0].count > 0);
        (archetypes.count, testedArchetypes) = (kept, tested);
        RenumberEdges();
        archetypeOfSet.Clear();
        for (int i = 0; i < kept; i++)
        {
            ref int first = ref archetypeOfSet.GetOrAdd(ref state.allocator, HashOf(types.Row(i)), out bool isFirst);
            if (isFirst)
                first = i + 1;
        }
    }

    /// <summary>Stores the new index plus one of each archetype, or 0 if it is removed.</summary>
    int Compact(ref int tested)
    {
        int kept = 0;
        for (int i = 0; i < archetypes.count; i++)
        {
            ref var entities = ref archetypes.data[i];
            if (!nonEmpty.Has(0, i))
            {
                newIndices[i] = 0;
                entities.Free(ref state.allocator);
                types.Row(i).Clear();
                continue;
            }
            tested += i < testedArchetypes ? 1 : 0;
            int to = kept++;
            newIndices[i] = kept;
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
            int from = newIndices[(int)(key >> 32)],
                to = newIndices[value - 1];
            if (from != 0 && to != 0)
                edges.GetOrAdd(ref state.allocator, (ulong)(uint)(from - 1) << 32 | (uint)key, out _) = to;
        }
        before.Free(ref state.allocator);
    }
}
