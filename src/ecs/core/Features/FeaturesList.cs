namespace Loam.ECS;

/// <summary>One line of a feature list.</summary>
public sealed class FeatureData
{
    public bool enabled { get; set; } = true;
    public required FeatureBase feature { get; init; }

    /// <summary>Come right after their feature, and only together with it.</summary>
    public List<FeatureData> innerFeatures { get; init; } = [];
}

/// <summary>Features under a common heading.</summary>
public sealed class FeaturesListCategory
{
    public string folderCaption { get; init; } = "";
    public List<FeatureData> features { get; init; } = [];
}

/// <summary>All features of a world in the order in which their systems run. Peers of one battle need the same list.</summary>
public sealed class FeaturesListCategories
{
    public List<FeaturesListCategory> items { get; init; } = [];

    /// <summary>Registers all features, then constructs them, then tells them that all are there.</summary>
    public void Initialize(World world, bool callLateInitialization)
    {
        var instances = new List<FeatureBase>();
        foreach (var entry in Enabled())
        {
            var instance = world.settings.createInstanceForFeatures ? entry.feature.Clone() : entry.feature;
            if (world.AddFeature(instance, doConstruct: false))
                instances.Add(instance);
        }
        instances.ForEach(static feature => feature.DoConstruct());
        if (callLateInitialization)
            instances.ForEach(static feature => feature.DoConstructLate());
    }

    IEnumerable<FeatureData> Enabled() => items.SelectMany(static category => category.features)
        .Where(static entry => entry.enabled)
        .SelectMany(static entry => entry.innerFeatures.Where(static inner => inner.enabled).Prepend(entry));
}
