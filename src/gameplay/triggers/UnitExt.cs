namespace Orrery.Gameplay;

public enum LoadType
{
    ByUnitType,
    ByTier,
    ByBuildingTier,
}

/// <summary>Selects units by type, by group, or by a card in the owner's deck.</summary>
public struct UnitTypeCreate
{
    public LoadType loadType;

    /// <summary>The card's position in the deck, starting at 0.</summary>
    public int tierIndex;

    /// <summary>None for all groups.</summary>
    public UnitGroupType groupType;

    /// <summary>0 for all types.</summary>
    public int unitTypeId;
}

public static class UnitExt
{
    public const string ANY_UNIT_TYPE = "Any unit type",
        ANY_UNIT_GROUP = "Any unit group";

    /// <summary>The units that the workshop offers. Only set while it is open.</summary>
    public static DataConfig[] allUnitHeaders = [];

    /// <summary>Their names, in the same order.</summary>
    public static string[] allUnitCaptions = [];

    /// <summary>Returns the maximum damage of one of the unit's shots.</summary>
    public static float GetDamage(in Entity unit)
    {
        float best = 0f;
        foreach (ref readonly var item in unit.Read<UnitDamageRuntime>().items.AsSpan(in Worlds.current.currentState!.allocator))
            best = math.max(best, item.damageTo);
        return best;
    }

    /// <summary>Returns no type if the position in the deck is empty.</summary>
    public static UnitType GetUnitType(in Entity owner, in UnitTypeCreate selector) =>
        selector.loadType switch
        {
            LoadType.ByTier => owner.Read<PlayerUnitsDeck>().deck[selector.tierIndex].type,
            LoadType.ByBuildingTier => owner.Read<PlayerBuildingsDeck>().deck[selector.tierIndex].type,
            _ => selector.unitTypeId,
        };

    /// <summary>Returns -1 if the selector contains no position in the deck.</summary>
    public static int GetSlotId(in Entity owner, in UnitTypeCreate selector) =>
        selector.loadType == LoadType.ByTier ? owner.Read<PlayerUnitsDeck>().deck[selector.tierIndex].slotId : -1;

    /// <summary>Whether the selector matches a unit of this type and group.</summary>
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
