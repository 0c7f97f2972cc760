namespace Orrery.Gameplay;

/// <summary>A tap on a unit removes it from its group.</summary>
public sealed class SelectSingleUnitSystem : SystemBase, ISystemFilter
{
    public Filter CreateFilter() => Filter.Create("Filter-OnStopUnitRemoveMultiselectSystem").With<PlayerActionSelect>().Push();

    public void AdvanceTick(in Entity player, in float deltaTime)
    {
        var action = player.Read<PlayerActionSelect>();
        if (action.onlyBuildings)
            return;
        var unit = this.GetFeature<PlayerMoveUnitsFeature>()!.GetNearestUnitToMove(in player, action.position);
        if (unit.IsAlive())
            this.GetFeature<MoveMultipleUnitsFeature>()!.RemoveFromGroup(in unit, Entity.Empty);
    }
}
