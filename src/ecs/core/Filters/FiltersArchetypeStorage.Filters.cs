namespace Loam.ECS;

// Which archetypes match which filter. An archetype's types never change, so each pair is tested once.
public sealed unsafe partial class FiltersArchetypeStorage
{
    StateList<IdList> matches;
    int testedArchetypes;

    /// <summary>
    /// Applies removals and moves that were put off, and matches new archetypes. Does nothing while an enumeration is open,
    /// nor between the ticks of a battle that has begun.
    /// </summary>
    internal void UpdateFilters()
    {
        var world = state.world;
        if (forEachMode > 0 || world == null || !world.HasStep(WorldStep.LogicTick) && world.HasResetState())
            return;
        ApplyDead();
        if (requests.count > 0)
            ApplyAllRequests();
        if (testedArchetypes < archetypes.count || matches.count < world.filters.Count)
            Match(world.filters);
    }

    /// <summary>How many entities match. Those removed in this step still count until no enumeration is open.</summary>
    internal int Count(int filterId)
    {
        int count = 0;
        foreach (int archetype in MatchesOf(filterId))
            count += archetypes.data[archetype].entities.count;
        return count;
    }

    /// <summary>Copies the ids of all matching entities, in the filter's order.</summary>
    internal void Collect(int filterId, Span<int> into)
    {
        foreach (int archetype in MatchesOf(filterId))
        {
            var entities = archetypes.data[archetype].entities.Span(ref state.allocator);
            entities.CopyTo(into);
            into = into[entities.Length..];
        }
    }

    ReadOnlySpan<int> MatchesOf(int filterId) =>
        filterId <= matches.count ? matches.data[filterId - 1].Span(ref state.allocator) : [];

    void Match(List<FilterDefinition> filters)
    {
        while (matches.count < filters.Count)
        {
            matches.Add(ref state.allocator, default);
            for (int i = 0; i < testedArchetypes; i++)
                Test(filters[matches.count - 1], matches.count - 1, i);
        }
        for (int i = testedArchetypes; i < archetypes.count; i++)
            for (int filter = 0; filter < filters.Count; filter++)
                Test(filters[filter], filter, i);
        testedArchetypes = archetypes.count;
    }

    void Test(FilterDefinition definition, int filter, int archetype)
    {
        if (definition.Matches(TypesOf(archetype)))
            matches.data[filter].Add(ref state.allocator, archetype);
    }
}
