using Loam.ECS.Network;
using Loam.ECS.StatesHistory;

namespace Orrery.Gameplay;

/// <summary>Writes the battle's calls as packets. What is not in its table never leaves a machine, nor enters one.</summary>
public sealed class LoamPackSerializer : ISerializer
{
    readonly Serializers serializers = CreateSerializer();

    public byte[] Serialize(in HistoryEvent historyEvent) => Serializer.PackStatic(historyEvent, serializers);

    public HistoryEvent Deserialize(byte[] bytes) => Serializer.UnpackStatic<HistoryEvent>(bytes, serializers);

    // What stored replays and other machines call these structures. It stays when a class moves or gets another name.
    const string Actions = "Orrery.Gameplay.Common.Components.";

    // The order of the fields is part of what peers agree about.
    static Serializers CreateSerializer()
    {
        var table = new Serializers();
        table.AddStructure<UnitType>("Orrery.Common.UnitType", nameof(UnitType.id));
        table.AddStructure<PlayerActionCreateOrder>(
            Actions + "PlayerActionCreateOrder",
            nameof(PlayerActionCreateOrder.orderType),
            nameof(PlayerActionCreateOrder.position)
        );
        table.AddStructure<PlayerActionCreateUnit>(
            Actions + "PlayerActionCreateUnit",
            nameof(PlayerActionCreateUnit.position),
            nameof(PlayerActionCreateUnit.unitSlotId),
            nameof(PlayerActionCreateUnit.unitType)
        );
        table.AddStructure<PlayerActionUpgradeBuilding>(
            Actions + "PlayerActionUpgradeBuilding",
            nameof(PlayerActionUpgradeBuilding.position),
            nameof(PlayerActionUpgradeBuilding.targetType)
        );
        table.AddStructure<PlayerActionSelectUnits>(Actions + "PlayerActionSelectUnits", nameof(PlayerActionSelectUnits.bounds));
        table.AddStructure<PlayerActionSelect>(Actions + "PlayerActionSelect", nameof(PlayerActionSelect.onlyBuildings), nameof(PlayerActionSelect.position));
        table.AddStructure<PlayerActionMoveAllUnits>(
            Actions + "PlayerActionMoveAllUnits",
            nameof(PlayerActionMoveAllUnits.position),
            nameof(PlayerActionMoveAllUnits.selectedGroupsOnly)
        );
        table.AddStructure<PlayerActionMoveUnitEnd>(
            Actions + "PlayerActionMoveUnitEnd",
            nameof(PlayerActionMoveUnitEnd.position),
            nameof(PlayerActionMoveUnitEnd.positionFrom)
        );
        table.AddStructure<LocalPlayerInputAction>(
            Actions + "LocalPlayerInputAction",
            nameof(LocalPlayerInputAction.actionType),
            nameof(LocalPlayerInputAction.position)
        );
        return table;
    }
}
