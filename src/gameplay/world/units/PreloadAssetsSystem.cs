namespace Orrery.Gameplay;

public sealed class PreloadAssetsSystem : SystemBase, ILoadableSystem
{
    public void Load(Action onComplete)
    {
        var units = this.GetFeature<UnitsFeature>()!;
        foreach (var header in units.preloadConfigs)
            units.LoadDataConfigSync(header);
        onComplete();
    }
}
