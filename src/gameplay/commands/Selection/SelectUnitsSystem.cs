namespace Orrery.Gameplay;

/// <summary>Creates a group from the player's units inside a rectangle.</summary>
public sealed class SelectUnitsSystem : SystemBase, ISystemFilter
{
    public Filter CreateFilter() => Filter.Create("Filter-SelectGroupSystem").With<PlayerActionSelectUnits>().Push();

    public void AdvanceTick(in Entity player, in float deltaTime)
    {
        var feature = this.GetFeature<MoveMultipleUnitsFeature>()!;
        var bounds = player.Read<PlayerActionSelectUnits>().bounds;
        var group = world.AddEntity("MultiselectGroup");
        group.Set(new MultiselectGroupDestroyManual());
        group.Set(new MultiselectGroup { color = feature.GetGroupColor() });
        feature.CreateSingleGroup(new GroupFilter(player, Entity.Empty), in bounds, in group);
        feature.CheckAndRemoveGroup(in group, Entity.Empty, destroyAuto: false);
    }
}
