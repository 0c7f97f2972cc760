using Loam.ECS.Network;
using Loam.ECS.StatesHistory;

namespace Orrery.Modules;

/// <summary>Writes the battle's calls as packets. What is not in its table never leaves a machine, nor enters one.</summary>
public sealed class LoamPackSerializer : ISerializer
{
    readonly Serializers serializers = CreateSerializer();

    public byte[] Serialize(in HistoryEvent historyEvent) => Serializer.PackStatic(historyEvent, serializers);
    public HistoryEvent Deserialize(byte[] bytes) => Serializer.UnpackStatic<HistoryEvent>(bytes, serializers);

    // The order of the fields is part of what peers agree about.
    static Serializers CreateSerializer()
    {
        var table = new Serializers();
        table.AddStructure<UnitType>(nameof(UnitType.id));
        table.AddStructure<PlayerActionCreateOrder>(nameof(PlayerActionCreateOrder.orderType), nameof(PlayerActionCreateOrder.position));
        table.AddStructure<PlayerActionCreateUnit>(nameof(PlayerActionCreateUnit.position), nameof(PlayerActionCreateUnit.unitSlotId), nameof(PlayerActionCreateUnit.unitType));
        table.AddStructure<PlayerActionUpgradeBuilding>(nameof(PlayerActionUpgradeBuilding.position), nameof(PlayerActionUpgradeBuilding.targetType));
        table.AddStructure<PlayerActionSelectUnits>(nameof(PlayerActionSelectUnits.bounds));
        table.AddStructure<PlayerActionSelect>(nameof(PlayerActionSelect.onlyBuildings), nameof(PlayerActionSelect.position));
        table.AddStructure<PlayerActionMoveAllUnits>(nameof(PlayerActionMoveAllUnits.position), nameof(PlayerActionMoveAllUnits.selectedGroupsOnly));
        table.AddStructure<PlayerActionMoveUnitEnd>(nameof(PlayerActionMoveUnitEnd.position), nameof(PlayerActionMoveUnitEnd.positionFrom));
        table.AddStructure<LocalPlayerInputAction>(nameof(LocalPlayerInputAction.actionType), nameof(LocalPlayerInputAction.position));
        return table;
    }
}
