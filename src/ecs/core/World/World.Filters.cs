namespace Loam.ECS;

public sealed partial class World
{
    /// <summary>The filter with id n has index n - 1.</summary>
    internal readonly List<FilterDefinition> filters = [];

    /// <summary>For debugging: the name with which each filter was first created, and its current number of entities.</summary>
    public IEnumerable<(string name, int entities)> filterCounts => filters.Select((filter, index) => (filter.name, new Filter(index + 1).Count));

    Filter entitiesOneShotFilter;
    FilterIndex? knownFilters;

    internal FilterIndex filterIndex => knownFilters?.count == filters.Count ? knownFilters : knownFilters = new FilterIndex(filters, filterTypeCount);

    internal int RegisterFilter(FilterDefinition definition)
    {
        for (int i = 0; i < filters.Count; i++)
            if (filters[i].IsSameQuery(definition))
                return i + 1;
        definition.Close();
        filters.Add(definition);
        return filters.Count;
    }

    /// <summary>Creates the filters that the world itself needs, before those of the features.</summary>
    public void TryInitializeDefaults()
    {
        if (!entitiesOneShotFilter.IsAlive())
            entitiesOneShotFilter = new FilterBuilder(this, "Filter-OneShotEntities").Any<IsEntityOneShot, IsEntityEmptyOneShot>().Push();
    }
}
