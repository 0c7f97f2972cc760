namespace Orrery.Gameplay;

public static partial class PlayerUtils
{
    const int slots = 10;

    // Discounts can be larger than the price, but the cost is never negative.
    public static int GetBuildingCardCost(in Entity player, DataConfig configHeader) =>
        math.max(0, configHeader.Read<ManaCost>().cost + player.Read<ManaBuildingCostAdditional>().costAdditional);

    public static int GetUnitCardCost(in Entity player, int unitSlotId, DataConfig configHeader) =>
        math.max(0, FindOverride(in player, unitSlotId, out var item) && item.overwriteCost ? item.cost : configHeader.Read<ManaCost>().cost);

    /// <summary>Overrides the slot's cost with the card's normal cost times the factor, rounded up.</summary>
    public static void ModifyUnitCardCost(in Entity player, int unitSlotId, DataConfig configHeader, float costMultiplier)
    {
        float cost = configHeader.Read<ManaCost>().cost;
        ref var overrides = ref OpenOverrides(in player);
        int index = FindSlotToOverride(in overrides, unitSlotId);
        if (index < 0)
            return;
        var item = overrides.queue[index];
        item.isActive = true;
        item.slotId = unitSlotId;
        item.overwriteCost = true;
        item.cost = (int)MathF.Ceiling(cost * costMultiplier);
        overrides.queue[index] = item;
    }

    /// <summary>Returns how many times the slot's card can still be played; -1 for no limit.</summary>
    public static int GetCardCount(in Entity player, int unitSlotId)
    {
        ref readonly var counts = ref player.Read<CardsCount>();
        return counts.unitsDeck.isCreated && counts.unitsDeck.TryGetValue(in StateMemory, unitSlotId, out int count) ? count : -1;
    }

    /// <summary>The slot must have a limit.</summary>
    public static void SetCardCount(in Entity player, int unitSlotId, int count) => player.Get<CardsCount>().unitsDeck[in StateMemory, unitSlotId] = count;

    public static int GetUnitCardMaxCount(in Entity player, int unitSlotId, DataConfig configHeader) =>
        FindOverride(in player, unitSlotId, out var item) && item.overwriteCount ? item.count : configHeader.Read<CardCount>().value;

    /// <summary>Overrides the slot's maximum count, not the remaining one. Returns the new maximum, or -1 if all ten overrides are used.</summary>
    public static int ModifyUnitCardMaxCount(in Entity player, int unitSlotId, DataConfig configHeader, int additionalCount)
    {
        int count = math.max(0, configHeader.Read<CardCount>().value + additionalCount);
        ref var overrides = ref OpenOverrides(in player);
        int index = FindSlotToOverride(in overrides, unitSlotId);
        if (index < 0)
        {
            Log.Error("Cannot ModifyCardMaxCount. It cannot happen");
            return -1;
        }
        var item = overrides.queue[index];
        item.isActive = true;
        item.slotId = unitSlotId;
        item.overwriteCount = true;
        item.count = count;
        overrides.queue[index] = item;
        return count;
    }

    /// <summary>Whether this slot of the player's deck contains the unit's card.</summary>
    public static bool HasUnitCard(in Entity player, int unitSlotId, UnitType unitType) =>
        unitType != UnitType.None && FindCard(player.Read<PlayerUnitsDeck>().deck, unitType.id, unitSlotId, out _);

    /// <summary>Reduces the slot's remaining count by one. Returns false if the deck has no such slot.</summary>
    public static bool UseUnitCard(in Entity player, int unitSlotId)
    {
        var deck = player.Read<PlayerUnitsDeck>().deck;
        for (int i = 0; i < deck.Length; i++)
        {
            if (deck[i].slotId != unitSlotId)
                continue;
            int count = GetCardCount(in player, unitSlotId);
            if (count > 0)
                SetCardCount(in player, unitSlotId, count - 1);
            return true;
        }
        return false;
    }

    public static bool UseBuildingCard(in Entity player, UnitType unitType) =>
        FindCard(player.Read<PlayerBuildingsDeck>().deck, unitType.id, slotId: null, out _);

    public static StackArray10<Unit> GetUnitsDeck(in Entity player) => player.Read<PlayerUnitsDeck>().deck;

    public static StackArray10<Unit> GetBuildingsDeck(in Entity player) => player.Read<PlayerBuildingsDeck>().deck;

    /// <summary>Sets the deck to the first ten cards. If there was a previous deck, raises an event that contains it.</summary>
    public static void SetUnitsDeck(in Entity player, ReadOnlySpan<Unit> data)
    {
        if (player.Has<PlayerUnitsDeck>())
        {
            var prev = player.Read<PlayerUnitsDeck>().deck;
            player.Set(new PlayerUnitsDeckChanged { prev = prev }, ComponentLifetime.NotifyAllSystems);
            foreach (var card in data)
                if (!FindCard(prev, card.type.id, card.slotId, out _))
                    ResetSlot(in player, in card);
        }
        player.Set(new PlayerUnitsDeck { deck = ToDeck(data) });
    }

    /// <inheritdoc cref="SetUnitsDeck"/>
    public static void SetBuildingsDeck(in Entity player, ReadOnlySpan<Unit> data)
    {
        if (player.Has<PlayerBuildingsDeck>())
            player.Set(new PlayerBuildingsDeckChanged { prev = player.Read<PlayerBuildingsDeck>().deck }, ComponentLifetime.NotifyAllSystems);
        player.Set(new PlayerBuildingsDeck { deck = ToDeck(data) });
    }

    public static void SetUnitDeckOverride(in Entity player) => OpenOverrides(in player);

    static ref MemoryAllocator StateMemory => ref Worlds.current.currentState!.allocator;

    /// <summary>The slot's cost and number of copies are still those of the card that was there before.</summary>
    static void ResetSlot(in Entity player, in Unit card)
    {
        if (Worlds.current.GetFeature<UnitsFeature>()!.GetDataConfigHeader(card.type) is not { } header)
            return;
        ref var overrides = ref OpenOverrides(in player);
        if (FindSlotToOverride(in overrides, card.slotId) is >= 0 and var index)
            overrides.queue[index] = default;
        if (GetCardCount(in player, card.slotId) < 0 || header.Read<CardCount>().value is not (> 0 and var count))
            return;
        SetCardCount(in player, card.slotId, count);
        ApplyPerksToPlayerSystem.Apply(in player, in card);
    }

    static StackArray10<Unit> ToDeck(ReadOnlySpan<Unit> data)
    {
        var deck = new StackArray10<Unit>(data.Length);
        for (int i = 0; i < deck.Length; i++)
            deck[i] = data[i];
        return deck;
    }

    static bool FindOverride(in Entity player, int slotId, out PlayerUnitsDeckOverwrites.Item item)
    {
        var queue = player.Read<PlayerUnitsDeckOverwrites>().queue;
        for (int i = 0; i < queue.Length; i++)
        {
            item = queue[i];
            if (item.isActive && item.slotId == slotId)
                return true;
        }
        item = default;
        return false;
    }

    static ref PlayerUnitsDeckOverwrites OpenOverrides(in Entity player)
    {
        player.Set(new PlayerUnitsDeckOverwritesChanged(), ComponentLifetime.NotifyAllSystems);
        ref var overrides = ref player.Get<PlayerUnitsDeckOverwrites>();
        if (overrides.queue.Length == 0)
            overrides.queue = new StackArray10<PlayerUnitsDeckOverwrites.Item>(slots);
        return ref overrides;
    }

    // Returns the index of the slot's entry or, if there is none, of the first free one; -1 if all are used.
    static int FindSlotToOverride(in PlayerUnitsDeckOverwrites overrides, int slotId)
    {
        int free = -1;
        for (int i = 0; i < overrides.queue.Length; i++)
        {
            var item = overrides.queue[i];
            if (item.isActive && item.slotId == slotId)
                return i;
            if (!item.isActive && free < 0)
                free = i;
        }
        return free;
    }

    static bool FindCard(in StackArray10<Unit> deck, int unitType, int? slotId, out Unit card)
    {
        for (int i = 0; i < deck.Length; i++)
        {
            card = deck[i];
            if (card.type.id == unitType && (slotId == null || card.slotId == slotId))
                return true;
        }
        card = default;
        return false;
    }
}
