using Loam.ECS;

namespace Orrery.Meta;

/// <summary>A card that the player owns, with what the game's configuration says about it.</summary>
public class Card : IEquatable<Card>
{
    public Card(Interop.Card data) => SetData(data);

    Card() { }

    public Interop.Card data { get; private set; } = null!;

    /// <summary>None when the configuration doesn't know the unit.</summary>
    public UnitConfigProto? unitConfig { get; private set; }

    /// <summary>What the next level costs; none at the top.</summary>
    public CardUpgradeConfigProto? nextLevelConfig { get; private set; }

    /// <summary>The server hasn't finished its rank-up.</summary>
    public virtual bool isPending => false;

    /// <summary>It belongs to the arcade or to a training course, not to the player.</summary>
    public virtual bool isCustom => false;

    /// <summary>A placeholder for a card that mustn't be seen.</summary>
    public virtual bool isHidden => false;

    public bool hasNextLevel => nextLevelConfig is not null;

    public bool hasShardsForNextLevel => nextLevelConfig is { } next && GetShardsCount() >= next.Shards;

    /// <summary>Counts vesk shards in place of missing shards. Ignores gold.</summary>
    public bool hasShardsWithShardsForNextLevel => hasNextLevel && Metagame.inventory.wallet.veskShard.Value.Amount >= GetVeskShardsForNextLevel;

    /// <summary>The player can pay for the next level, if need be with vesk shards.</summary>
    public bool canPayNextLevel => hasShardsWithShardsForNextLevel && isAvailableWithGold;

    /// <summary>
    /// The card counts as upgradable in all badges and counters. Vesk shards are ignored: they would mark all cards, but only pay for one. Basic
    /// cards only count in the deck, and not if the player has a better card of the unit, which will replace them and their levels.
    /// </summary>
    public bool isUpgradable =>
        hasShardsForNextLevel
        && isAvailableWithGold
        && !isPending
        && !isCustom
        && (data.Rarity != Rarity.Basic || (Metagame.inventory.deck.Value?.HasCardId(data.Id) == true && !hasBetterRarity));

    bool hasBetterRarity =>
        Metagame.inventory.cards.Value?.Exists(card => card.data.Rarity > Rarity.Basic && card.unitConfig is { } unit && unit.TypeId == unitConfig?.TypeId)
        == true;

    /// <summary>How many vesk shards the next level takes in place of missing shards.</summary>
    public int GetVeskShardsForNextLevel => ShardPrice.Of(GetShardsCountForNextLevel(), GetShardsCount()).Vesk;

    bool isAvailableWithGold =>
        nextLevelConfig is { } next && data is { IsTraining: false, IsInExpedition: false } && Metagame.inventory.wallet.HasFunds(CurrencyType.Gold, next.Gold);

    public void SetData(Interop.Card newData)
    {
        data = newData;
        nextLevelConfig = null;
        if (!ServerConfigs.units.GetUnitConfig(data.UnitId, out var config))
            return;
        unitConfig = config;
        if (GetCardLevelInfo(data.Rarity, data.Level + 1, out var upgrade))
            nextLevelConfig = upgrade;
    }

    /// <summary>The level's row, if cards of this rarity can reach it.</summary>
    public static bool GetCardLevelInfo(Rarity rarity, int level, out CardUpgradeConfigProto? upgradeConfig)
    {
        upgradeConfig = ServerConfigs.cardUpgrades?.Upgrades.FirstOrDefault(row => row.MaxLevelForRarity <= rarity && row.Level == level);
        return upgradeConfig is not null;
    }

    public int GetShardsCount() => unitConfig is { } unit ? Metagame.inventory.GetShard(unit.TypeId)?.Amount ?? 0 : 0;

    public int GetShardsCountForNextLevel() => nextLevelConfig?.Shards ?? 0;

    /// <summary>The skin's id in the configuration, 0 for none.</summary>
    public int GetSkinId() => data.HasSkin ? Metagame.inventory.skins.Value?.Find(skin => skin.data.Id == data.SkinId)?.data.SkinId ?? 0 : 0;

    /// <summary>Perks in the simulation's format, at most ten.</summary>
    public StackArray10<int> GetPerksGameplay()
    {
        var perks = new StackArray10<int>(data.Perks.Count);
        for (int i = 0; i < perks.Length; i++)
            perks[i] = data.Perks[i].PerkConfigId;
        return perks;
    }

    /// <summary>The card earns nothing in the player's division.</summary>
    public bool IsLockedLB() => IsLockedByActiveDivisionRequirements();

    /// <summary>False between tours.</summary>
    public bool IsLockedByActiveDivisionRequirements() =>
        Metagame.leaderboards.GetDivisionConfigForCurrentTour() is { } config && IsLockedByDivisionRequirements(config);

    public bool IsLockedByDivisionRequirements(LeaderboardDivisionConfigProto config) => DivisionRules.IsLocked(data, config);

    public static Card CreateFakeHiddenCard(int tier, UnitType type) =>
        new Fake
        {
            data = new Interop.Card
            {
                UnitId = -1,
                Tier = tier,
                Type = type,
                Rarity = Rarity.Common,
            },
            unitConfig = new UnitConfigProto
            {
                Id = -1,
                TypeId = -1,
                Tier = tier,
                Type = type,
                Rarity = Rarity.Common,
            },
        };

    public static Card CreatePendingCard(Interop.Card card) => new Pending(card);

    public static Card CreateCustomCard(Interop.Card card) => new Custom(card);

    public virtual bool Equals(Card? other) => other is not null && other.data.Id == data.Id;

    public override bool Equals(object? other) => Equals(other as Card);

    public override int GetHashCode() => data.Id.GetHashCode();

    public sealed class Fake : Card
    {
        internal Fake() { }

        public override bool isHidden => true;
    }

    public sealed class Pending(Interop.Card data) : Card(data)
    {
        public override bool isPending => true;
    }

    public sealed class Custom(Interop.Card data) : Card(data)
    {
        public override bool isCustom => true;
    }
}
