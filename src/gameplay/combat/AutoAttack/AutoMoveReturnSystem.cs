namespace Orrery.Gameplay;

public sealed class AutoMoveReturnSystem : SystemBase, IAdvanceTick
{
    Filter units;

    public override void OnConstruct() => units = Filter.Create("Filter-AutoMoveReturnSystem").With<AutoAttackRangeStartPoint>().Push();

    public void AdvanceTick(in float deltaTime)
    {
        float max = this.GetFeature<UnitAutoAttackFeature>()!.autoAttackMaxRange;
        foreach (var unit in units)
        {
            var start = unit.Read<AutoAttackRangeStartPoint>().value;
            // A player's command ends the chase, and the unit doesn't return.
            if (unit.Has<IsUnitManualMove>())
            {
                unit.Remove<AutoAttackRangeStartPoint>();
                continue;
            }
            if (math.distancesq(unit.GetPosition(), start) <= max * max)
                continue;
            unit.Remove<ManualAttackTarget>();
            UnitMovementUtils.CalculatePath(
                in unit,
                start,
                this.GetFeature<PlayerMoveUnitsFeature>()!.pathTimer,
                stopUnit: false,
                isManualCommand: false,
                stopUnitHold: false,
                maxDistance: 1f
            );
            unit.Remove<AutoAttackRangeStartPoint>();
        }
    }
}
