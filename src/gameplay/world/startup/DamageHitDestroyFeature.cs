namespace Orrery.Gameplay;

/// <summary>Removes the tick's hits after all systems have handled them.</summary>
public sealed class DamageHitDestroyFeature : Feature
{
    protected override void OnConstruct() => AddSystem<DamageHitDestroySystem>();
}

public sealed class DamageHitDestroySystem : SystemBase, ISystemFilter
{
    public Filter CreateFilter() => Filter.Create("Filter-DamageHitDestroySystem").With<DamageHit>().Push();

    public void AdvanceTick(in Entity hit, in float deltaTime) => hit.Destroy();
}
