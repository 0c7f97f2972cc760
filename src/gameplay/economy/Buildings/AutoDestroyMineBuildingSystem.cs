namespace Orrery.Gameplay;

public sealed class AutoDestroyMineBuildingSystem : SystemBase, ISystemFilter
{
    public Filter CreateFilter() =>
        Filter.Create("Filter-AutoDestroyMineBuildingSystem").With<ManaPointProduction>().Without<ManaPointProductionDontDestroy>().Without<Destroy>().Push();

    public void AdvanceTick(in Entity mine, in float deltaTime)
    {
        if (mine.Read<PointResourceValue>().value != 0)
            return;
        var feature = GetFeature<AutoDestroyMineBuildingFeature>();
        if (feature.onDestroyEffectViewId != ViewId.Zero)
            EffectUtils.Spawn(mine.GetPosition(), feature.onDestroyEffectViewLifetime, feature.onDestroyEffectViewId);
        EntityUtils.Destroy(in mine);
    }
}
