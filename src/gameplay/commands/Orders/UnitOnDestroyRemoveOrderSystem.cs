namespace Orrery.Gameplay;

public sealed class UnitOnDestroyRemoveOrderSystem : SystemBase, ISystemFilter
{
    public Filter CreateFilter() => Filter.Create("Filter-UnitOnDestroyRemoveOrderSystem").With<UnitHasOrder>().With<Destroy>().Push();

    public void AdvanceTick(in Entity unit, in float deltaTime) => OrderUtils.CancelOrder(in unit);
}
