using Cindermoor.Interop;
using CardKind = Cindermoor.Interop.UnitType;

namespace Orrery.Gameplay;

// Converts the cards of a match to those of a battle.
public sealed partial class PlayersFeature
{
    const int maxPerks = 10;

    BotData? cachedBotData;

    /// <summary>The bot of a local battle.</summary>
    public sealed record BotData(Unit[] cards, Unit[] buildings, UserAvatar avatar, string name, int rating);

    public static IEnumerable<MatchPlayer> PlayersOf(MatchInfo match) => match.Players.Where(p => p.Slot != MatchPlayerSlot.Spectator);

    /// <summary>Returns the cards of one kind in the given order. Skips ids that the table of units doesn't contain.</summary>
    public Unit[] GetUnits(IEnumerable<MatchPlayerUnit> units, CardKind kind)
    {
        var cards = new List<Unit>();
        foreach (var unit in units)
        {
            if (!BattleHost.account.IsType(unit.UnitId, kind) || unitsFeature.GetDataConfigHeader(unit.UnitId) is not { } header)
                continue;
            var type = header.Read<UnitTypeComponent>();
            cards.Add(ToCard(unit, type.unitType, type.unitGroup, unit.Locked));
        }
        return [.. cards];
    }

    /// <summary>Adds the main base, whose level is that of the first building or of the division.</summary>
    public static Unit[] GetBuildingsWithMainBase(int division, Unit[] buildings)
    {
        int level = buildings.Length > 0 ? buildings[0].upgradeLevel : BattleHost.GetDivisionLimits(division)?.buildingsLevel ?? 1;
        return
        [
            .. buildings,
            new Unit
            {
                type = UnitType.MainBase,
                group = UnitGroupType.Building,
                upgradeLevel = level,
            },
        ];
    }

    /// <summary>Returns a player's cards for display before the battle.</summary>
    public static List<Unit> GetCardsFromMatchPlayer(MatchPlayer player, bool canBeLocked) =>
        [
            .. player
                .Units.Where(u => BattleHost.account.IsType(u.UnitId, CardKind.Unit))
                .OrderBy(u => u.SlotId)
                .Select(u => ToCard(u, u.UnitId, UnitGroupType.None, u.Locked && canBeLocked)),
        ];

    /// <summary>Reduces a card's level, rarity and perks to the maximum of its division.</summary>
    public static Unit ClampUnitToDivision(Unit unit, int division, GameMode gameMode)
    {
        if (gameMode != GameMode.Default || BattleHost.account.GetDivisionLimits(division) is not { } limits)
            return unit;
        unit.upgradeLevel = math.min(unit.upgradeLevel, limits.maxUnitLevel);
        unit.type = UnitsFeature.ClampUnitType(unit.type, limits.maxUnitRarity);
        unit.rarity = unit.rarity < limits.maxUnitRarity ? unit.rarity : limits.maxUnitRarity;
        unit.perks.Resize(math.min(unit.perks.Length, BattleHost.account.GetPerksMaxCount(limits.maxUnitRarity)));
        return unit;
    }

    /// <summary>Returns 0 for the unit's default skin.</summary>
    public int GetSkinIdForSlot(in Entity player, int unitTypeId, int slotId)
    {
        if (world.GetState<OrreryState>().IsLocalMatch() && SkinUtils.TryGetDevUnitSkin(unitTypeId, out int chosen))
            return chosen;
        var deck = player.Read<PlayerUnitsDeck>().deck;
        for (int i = 0; i < deck.Length; i++)
            if (deck[i] is { skinId: not 0 } card && card.type.id == unitTypeId && card.slotId == slotId)
                return card.skinId;
        return 0;
    }

    static Unit ToCard(MatchPlayerUnit unit, UnitType type, UnitGroupType group, bool isLocked)
    {
        var perks = new StackArray10<int>(math.min(unit.Perks.Count, maxPerks));
        for (int i = 0; i < perks.Length; i++)
            perks[i] = unit.Perks[i].PerkId;
        return new Unit
        {
            slotId = unit.SlotId,
            type = type,
            group = group,
            upgradeLevel = unit.Level,
            rarity = UnitsFeature.RarityFromUnitThousandIndex(unit.UnitId / 1000),
            perks = perks,
            skinId = unit.Skin?.SkinId ?? 0,
            lockedLB = isLocked,
        };
    }

    (Unit[] cards, Unit[] buildings) GetDecks(MatchInfo match, MatchPlayer? player, bool isBot)
    {
        if (isBot && BattleHost.current?.type is BattleType.Custom or BattleType.MainHub or null)
        {
            var bot = GetCachedBotData(match);
            return (bot.cards, bot.buildings);
        }
        if (player == null)
            throw new InvalidOperationException("The match lists no player with this profile.");
        return GetDecks(player);
    }

    (Unit[] cards, Unit[] buildings) GetDecks(MatchPlayer player)
    {
        var units = player.Units.OrderBy(u => u.SlotId).ToArray();
        return (GetUnits(units, CardKind.Unit), GetBuildingsWithMainBase(player.Division, GetUnits(units, CardKind.Building)));
    }

    /// <summary>The bot uses the first player's cards. It is only created once per battle, so that it stays the same after a rollback.</summary>
    BotData GetCachedBotData(MatchInfo match)
    {
        if (cachedBotData != null)
            return cachedBotData;
        var model = PlayersOf(match).First();
        var (cards, buildings) = GetDecks(model);
        var limits = match.GameMode == GameMode.Default ? BattleHost.GetDivisionLimits(model.Division) : null;
        var random = Engine.current.random;
        for (int i = 0; i < cards.Length; i++)
        {
            cards[i].skinId = 0;
            if (limits is { } division)
                (cards[i].type, cards[i].upgradeLevel) = CalculateBotUnitStats(cards[i].type, division, match.MatchId, i);
        }
        var avatar = new UserAvatar { BasicAvatarIndex = random.Range(0, BattleHost.account.avatarCount) };
        int rating = (int)math.max(0f, BattleHost.account.profile.Rating * random.Range(0.8f, 1.2f));
        return cachedBotData = new BotData(cards, buildings, avatar, match.BotName, rating);
    }

    // The level only depends on the match and the card. A random number from the world would only be taken the first time that a tick is simulated, so all
    // later random numbers would differ when it is simulated again.
    static (UnitType type, int level) CalculateBotUnitStats(UnitType type, DivisionLimits limits, long matchId, int card)
    {
        var rarity = UnitsFeature.RarityFromUnitThousandIndex(type.id / 1000);
        int highest = math.min(limits.maxUnitLevel, BattleHost.account.GetMaxLevel(rarity));
        uint random = 0;
        RandomUtils.SetSeed(ref random, unchecked((uint)matchId * 31 + (uint)card + 1));
        return (UnitsFeature.ClampUnitType(type, limits.maxUnitRarity), 1 + RandomUtils.GetRandomRange(ref random, 0, highest));
    }
}
