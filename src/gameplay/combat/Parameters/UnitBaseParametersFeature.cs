using Loam.ECS;

namespace Orrery.Gameplay;

/// <summary>
/// Copies the units' lasting values into those that the rest of the tick reads and may change. Health and armour go back at
/// the end of the tick. Must come before everything that modifies or reads them.
/// </summary>
public sealed class UnitBaseParametersFeature : PausingFeature
{
    protected override void OnConstruct() => AddSystem<ProcessParameterSystem>();
}

public sealed class ProcessParameterSystem : SystemBase, IAdvanceTick, IAdvanceTickPost
{
    Filter health,
        armor,
        speed,
        sight,
        fireRange,
        type,
        layer;

    public override void OnConstruct()
    {
        health = Filter.Create("Filter-ProcessParameterHealth").With<UnitHealth>().With<UnitHealthMax>().Push();
        armor = Filter.Create("Filter-ProcessParameterArmor").With<UnitArmor>().With<UnitArmorMax>().Push();
        speed = Filter.Create("Filter-ProcessParameterSpeed").With<Speed>().Push();
        sight = Filter.Create("Filter-ProcessParameterSightRange").With<FogOfWarRange>().Push();
        fireRange = Filter.Create("Filter-ProcessParameterFireRange").With<UnitFireRange>().Push();
        type = Filter.Create("Filter-ProcessParameterUnitType").With<UnitTypeComponent>().Push();
        layer = Filter.Create("Filter-ProcessParameterUnitLayer").With<UnitMovementLayer>().Push();
    }

    public void AdvanceTick(in float deltaTime)
    {
        foreach (var unit in health)
        {
            unit.Get<UnitHealthRuntime>().value = unit.Read<UnitHealth>().value;
            unit.Get<UnitHealthMaxRuntime>().value = unit.Read<UnitHealthMax>().value;
        }
        foreach (var unit in armor)
        {
            unit.Get<UnitArmorRuntime>().value = unit.Read<UnitArmor>().value;
            unit.Get<UnitArmorMaxRuntime>().value = unit.Read<UnitArmorMax>().value;
        }
        foreach (var unit in speed)
            unit.Get<SpeedRuntime>().value = unit.Read<Speed>().value;
        foreach (var unit in sight)
            unit.Get<FogOfWarRangeRuntime>().value = unit.Read<FogOfWarRange>().value;
        foreach (var unit in fireRange)
            unit.Get<UnitFireRangeRuntime>().value = unit.Read<UnitFireRange>().value;
        foreach (var unit in type)
            (unit.Get<UnitTypeRuntime>().unitType, unit.Get<UnitTypeRuntime>().unitGroup) = (
                unit.Read<UnitTypeComponent>().unitType,
                unit.Read<UnitTypeComponent>().unitGroup
            );
        foreach (var unit in layer)
            unit.Get<UnitMovementLayerRuntime>().value = unit.Read<UnitMovementLayer>().value;
    }

    public void AdvanceTickPost(in float deltaTime)
    {
        foreach (var unit in health)
            if (unit.Has<UnitHealthMaxRuntime>())
                unit.Get<UnitHealth>().value = unit.Read<UnitHealthRuntime>().value;
        foreach (var unit in armor)
            if (unit.Has<UnitArmorMaxRuntime>())
                unit.Get<UnitArmor>().value = unit.Read<UnitArmorRuntime>().value;
    }
}
