namespace Orrery.Gameplay;

/// <summary>Loads the assets of all features in parallel, before the map is created.</summary>
public sealed class ResourcesLoaderFeature : Feature
{
    protected override void OnConstruct() => AddSystem<FeaturesLoaderSystem>();
}

public sealed class FeaturesLoaderSystem : SystemBase, ILoadableSystem, ILoadableSync
{
    public void Load(Action onComplete) => LoadFeatures(onComplete).Forget(world.FailLoading);

    async Task LoadFeatures(Action onComplete)
    {
        var features = world.GetFeatures(new List<FeatureBase>()).OfType<ILoadableFeature>();
        await Task.WhenAll([.. features.Select(feature => feature.Load())]);
        onComplete();
    }
}
