using Cindermoor.Interop;

namespace Orrery.Gameplay;

public static partial class PlayerUtils
{
    /// <summary>Whether the player's team has one of the buildings that the card needs.</summary>
    /// <param name="minCooldownBuilding">The last matching building without a cooldown. If all have one, the building whose cooldown ends first.</param>
    public static bool CanBuild(in Entity player, UnitBuildRestrictions buildingsList, Filter allBuildings, bool checkCooldown, out Entity minCooldownBuilding)
    {
        minCooldownBuilding = Entity.Empty;
        if (buildingsList.items is not { Length: > 0 } items)
            return true;
        uint team = GetTeam(in player);
        bool result = false;
        float best = float.MaxValue;
        foreach (var building in allBuildings)
        {
            if (GetTeam(UnitUtils.GetOwner(in building)) != team || building.Read<BuildingUpgradeInProgress>().targetType != UnitType.None)
                continue;
            if (!Satisfies(in building, items))
                continue;
            if (!checkCooldown || !building.Has<BuildingProductionCooldown>())
            {
                minCooldownBuilding = building;
                best = 0f;
                result = true;
                continue;
            }
            float cooldown = building.Read<BuildingProductionCooldown>().value;
            if (cooldown >= best)
                continue;
            best = cooldown;
            minCooldownBuilding = building;
        }
        return result;
    }

    /// <summary>Whether map triggers have locked the building for the player.</summary>
    public static bool HasRestriction(in Entity player, UnitGroupType group, UnitType unitType)
    {
        if (!player.Has<PlayerBuildRestrictions>())
            return false;
        ref readonly var restrictions = ref player.Read<PlayerBuildRestrictions>();
        return restrictions.lockAny
            || (restrictions.groups.isCreated && restrictions.groups.Contains(ref StateMemory, (int)group))
            || (restrictions.list.isCreated && restrictions.list.Contains(ref StateMemory, unitType));
    }

    /// <summary>Returns the level of the owner's card for the building; 0 without a card.</summary>
    public static int GetBuildingLevel(in Entity owner, UnitType unitType) =>
        FindCard(owner.Read<PlayerBuildingsDeck>().deck, unitType.id, slotId: null, out var card) ? card.upgradeLevel : 0;

    /// <inheritdoc cref="GetBuildingLevel(in Entity, UnitType)"/>
    public static int GetBuildingLevel(in Entity owner, in Entity unit) => GetBuildingLevel(in owner, unit.Read<UnitTypeComponent>().unitType);

    /// <summary>Returns the level of the card that created the unit; 0 if it wasn't created by one.</summary>
    public static int GetUnitLevel(in Entity owner, in Entity unit) => FindCardOf(in owner, in unit, out var card) ? card.upgradeLevel : 0;

    /// <summary>Returns the factor on the unit's health and damage for the rarity of its card.</summary>
    public static float GetUnitStrength(in Entity owner, in Entity unit) =>
        FindCardOf(in owner, in unit, out var card) ? RarityPower.StrengthOf(card.rarity) : 1f;

    public static StackArray10<int> GetUnitPerksFromDeck(in Entity owner, in Entity unit) => FindCardOf(in owner, in unit, out var card) ? card.perks : default;

    public static void SetBuildingCooldownOverride(in Entity player, int slotId, float cooldownModifier)
    {
        ref var items = ref player.Get<PlayerBuildingsCooldownsOverwrites>().items;
        int index = 0;
        while (index < items.Length && items[index].slotId != slotId)
            index++;
        items[index] = new PlayerBuildingsCooldownsOverwrites.Item { slotId = slotId, factor = cooldownModifier };
        items.Resize(math.max(items.Length, index + 1));
    }

    /// <summary>Returns the factor on the production cooldown for this deck slot.</summary>
    public static float GetBuildingCooldownOverride(in Entity player, int slotId)
    {
        ref readonly var items = ref player.Read<PlayerBuildingsCooldownsOverwrites>().items;
        for (int i = 0; i < items.Length; i++)
            if (items[i].slotId == slotId)
                return items[i].factor;
        return 1f;
    }

    static bool FindCardOf(in Entity owner, in Entity unit, out Unit card)
    {
        card = default;
        return unit.Has<UnitSlot>()
            && FindCard(owner.Read<PlayerUnitsDeck>().deck, unit.Read<UnitTypeComponent>().unitType, unit.Read<UnitSlot>().slotId, out card);
    }

    static bool Satisfies(in Entity building, UnitBuildRestrictions.Item[] items)
    {
        int type = building.Read<UnitTypeComponent>().unitType;
        int level = building.Read<UnitUpgradeLevel>().value;
        foreach (var item in items)
            if (item.type == type && item.requiredLevel <= level)
                return true;
        return false;
    }
}
