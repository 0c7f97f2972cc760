namespace Orrery.Gameplay;

public sealed class CleanUpMultiselectGroupSystem : SystemBase, ISystemFilter
{
    public Filter CreateFilter() =>
        Filter.Create("Filter-CleanUpMultiselectGroupSystem").With<MultiselectGroup>().Without<MultiselectGroupDestroyManual>().Push();

    public void AdvanceTick(in Entity group, in float deltaTime) =>
        this.GetFeature<MoveMultipleUnitsFeature>()!.CheckAndRemoveGroup(in group, Entity.Empty, destroyAuto: false);
}
