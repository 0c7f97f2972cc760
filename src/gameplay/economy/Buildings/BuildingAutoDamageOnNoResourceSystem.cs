namespace Orrery.Gameplay;

public sealed class BuildingAutoDamageOnNoResourceSystem : SystemBase, ISystemFilter
{
    public Filter CreateFilter() =>
        Filter.Create("Filter-BuildingAutoDamageOnNoResourceSystem").With<PointResourceValue>().With<ManaPointProduction>().With<IsActive>().Push();

    public void AdvanceTick(in Entity mine, in float deltaTime)
    {
        var owner = UnitUtils.GetOwner(in mine);
        if (owner.IsAlive() && mine.Read<PointResourceValue>().value != 0)
            owner.Get<ResourceMiningTimer>().value = 0f;
    }
}
