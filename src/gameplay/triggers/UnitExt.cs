namespace Orrery.Gameplay;

public enum LoadType
{
    ByUnitType,
    ByTier,
    ByBuildingTier,
}

/// <summary>Which units: of a type, of a group, or those of a card in the owner's deck, by its slot.</summary>
public struct UnitTypeCreate
{
    public LoadType loadType;

    /// <summary>The place in the deck, from 0.</summary>
    public int tierIndex;

    /// <summary>None for every group.</summary>
    public UnitGroupType groupType;

    /// <summary>0 for every type.</summary>
    public int unitTypeId;
}

public static class UnitExt
{
    public const string ANY_UNIT_TYPE = "Any unit type",
        ANY_UNIT_GROUP = "Any unit group";

    /// <summary>What the workshop offers, while it is open.</summary>
    public static DataConfig[] allUnitHeaders = [];

    /// <summary>Their names, in the same order.</summary>
    public static string[] allUnitCaptions = [];

    /// <summary>The most that one of the unit's shots can do.</summary>
    public static float GetDamage(in Entity unit)
    {
        float best = 0f;
        foreach (ref readonly var item in unit.Read<UnitDamageRuntime>().items.AsSpan(in Worlds.current.currentState!.allocator))
            best = math.max(best, item.damageTo);
        return best;
    }

    /// <summary>No type for an empty place.</summary>
    public static UnitType GetUnitType(in Entity owner, in UnitTypeCreate selector) =>
        selector.loadType switch
        {
            LoadType.ByTier => owner.Read<PlayerUnitsDeck>().deck[selector.tierIndex].type,
            LoadType.ByBuildingTier => owner.Read<PlayerBuildingsDeck>().deck[selector.tierIndex].type,
            _ => selector.unitTypeId,
        };

    /// <summary>-1 when the selector names no place in the deck.</summary>
    public static int GetSlotId(in Entity owner, in UnitTypeCreate selector) =>
        selector.loadType == LoadType.ByTier ? owner.Read<PlayerUnitsDeck>().deck[selector.tierIndex].slotId : -1;

    /// <summary>Whether the selector means a unit of this type and group.</summary>
    public static bool IsSelected(in Entity owner, in UnitTypeCreate selector, UnitType type, UnitGroupType group)
    {
        var wanted = GetUnitType(in owner, in selector);
        return (wanted.id < 1 || type == wanted) && (selector.groupType == UnitGroupType.None || group == selector.groupType);
    }

    public static string GetUnitName(MapData mapData, in UnitTypeCreate selector) =>
        selector.loadType == LoadType.ByTier
            ? $"from deck #{selector.tierIndex}"
            : $"{GetUnitName(mapData, selector.unitTypeId)} ({GetUnitGroupName(mapData, selector.groupType)})";

    public static string GetUnitName(MapData mapData, int unitType)
    {
        int index = Array.FindIndex(allUnitHeaders, header => header.Read<UnitTypeComponent>().unitType == unitType);
        return (uint)index < (uint)allUnitCaptions.Length ? allUnitCaptions[index] : ANY_UNIT_TYPE;
    }

    public static string GetUnitGroupName(MapData mapData, UnitGroupType group) => group == UnitGroupType.None ? ANY_UNIT_GROUP : group.ToString();
}
