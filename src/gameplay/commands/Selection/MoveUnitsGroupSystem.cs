namespace Orrery.Gameplay;

/// <summary>If a drag starts at a unit in a group, the whole group moves.</summary>
public sealed class MoveUnitsGroupSystem : SystemBase, ISystemFilter
{
    readonly record struct FilterUnits(Entity group) : IFilterUnits
    {
        public bool Execute(in Entity unit) => unit.Read<UnitMultiselectGroup>().group == group;
    }

    public Filter CreateFilter() => Filter.Create("Filter-MoveUnitsGroupSystem").With<PlayerActionMoveUnitEnd>().Push();

    public void AdvanceTick(in Entity player, in float deltaTime)
    {
        var action = player.Read<PlayerActionMoveUnitEnd>();
        var unit = this.GetFeature<PlayerMoveUnitsFeature>()!.GetNearestUnitToMove(in player, action.positionFrom);
        if (!unit.IsAlive() || !unit.Has<UnitMultiselectGroup>())
            return;
        var filter = new FilterUnits(unit.Read<UnitMultiselectGroup>().group);
        UnitMovementUtils.Move(
            this.GetFeature<MoveMultipleUnitsFeature>()!.unitsInGroups,
            player,
            action.position,
            this.GetFeature<PlayerOrdersFeature>()!.unitInGroupDistance,
            filter
        );
    }
}
