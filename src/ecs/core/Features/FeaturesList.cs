using Hollin;

namespace Loam.ECS;

/// <summary>An entry of a feature list.</summary>
public sealed class FeatureData
{
    /// <summary>False leaves out the feature and its inner features.</summary>
    public bool enabled = true;

    /// <summary>The feature with its settings.</summary>
    public required FeatureBase feature;

    /// <summary>Features that follow directly after this one, and only exist together with it.</summary>
    public List<FeatureData> innerFeatures = [];
}

/// <summary>Features under a common heading.</summary>
public sealed class FeaturesListCategory
{
    /// <summary>The heading, which has no effect on the game.</summary>
    public string folderCaption = "";

    /// <summary>In the order in which their systems run.</summary>
    public List<FeatureData> features = [];
}

/// <summary>All features of a world in the order in which their systems run. Peers of one battle need the same list.</summary>
public sealed class FeaturesListCategories : ConfigAsset
{
    /// <summary>In the order in which their systems run.</summary>
    public List<FeaturesListCategory> items = [];

    /// <summary>Registers all features, constructs them, and finally notifies them that all are constructed.</summary>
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

    IEnumerable<FeatureData> Enabled() =>
        items
            .SelectMany(static category => category.features)
            .Where(static entry => entry.enabled)
            .SelectMany(static entry => entry.innerFeatures.Where(static inner => inner.enabled).Prepend(entry));
}
