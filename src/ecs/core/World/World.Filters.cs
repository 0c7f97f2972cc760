namespace Loam.ECS;

public sealed partial class World
{
    /// <summary>The filter with id n is number n - 1.</summary>
    internal readonly List<FilterDefinition> filters = [];

    Filter entitiesOneShotFilter;

    internal int RegisterFilter(FilterDefinition definition)
    {
        for (int i = 0; i < filters.Count; i++)
            if (filters[i].IsSameQuery(definition))
                return i + 1;
        filters.Add(definition);
        return filters.Count;
    }

    /// <summary>Makes the filters that the frame loop itself needs. Comes before those of the features.</summary>
    public void TryInitializeDefaults()
    {
        if (!entitiesOneShotFilter.IsAlive())
            entitiesOneShotFilter = new FilterBuilder(this, "Filter-OneShotEntities").Any<IsEntityOneShot, IsEntityEmptyOneShot>().Push();
    }
}
