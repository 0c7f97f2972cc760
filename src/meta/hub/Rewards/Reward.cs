namespace Orrery.Meta;

/// <summary>A reward of the game's configuration, and what it can hold in each league.</summary>
public sealed partial class Reward
{
    public Reward() { }

    /// <summary>Collects the reward's content from the configuration.</summary>
    public Reward(int id, RewardType type, int amount = 0)
    {
        (this.id, this.type, this.amount) = (id, type, amount);
        Initialize();
    }

    Reward(Reward other)
    {
        id = other.id;
        type = other.type;
        isUnit = other.isUnit;
        rewardsByLeagues = other.rewardsByLeagues;
    }

    public int id { get; }
    public RewardType type { get; }
    public int amount { get; set; }

    /// <summary>Set by screens to show it as the unit that it contains.</summary>
    public bool isUnit { get; set; }

    /// <summary>By league number. All leagues include the content of league 0.</summary>
    public IReadOnlyDictionary<int, Configs> rewardsByLeagues { get; private set; } = new Dictionary<int, Configs>();

    public bool isPack => type == RewardType.None;
    public bool isCurrency => type is RewardType.GoldSmall or RewardType.GoldMedium or RewardType.GoldBig;
    public bool isShards => type is RewardType.ShardsSmall or RewardType.ShardsMedium or RewardType.ShardsBig or RewardType.ShardsGiant;
    public bool isChest => type is >= RewardType.ChestSmall and <= RewardType.ChestBigNft;
    public bool isChestNft => type is >= RewardType.ChestSmallNft and <= RewardType.ChestBigNft;
    public bool isToken => type == RewardType.CmToken;
    public bool isTokens => type is >= RewardType.CmTokenSmall and <= RewardType.CmTokenGiant;
    public bool isSpecialShards => type is >= RewardType.ChestLeader1 and <= RewardType.ChestLeader3;
    public bool isSpecialUnit => type == RewardType.ChestLeader4;
    public bool isPremiumBattlePass => type == RewardType.PremiumBp;
    public bool isUnitChest => type is >= RewardType.UnitChestSmall and <= RewardType.UnitChestBig;
    public bool isSkinChest => type is >= RewardType.SkinChestSmall and <= RewardType.SkinChestBig;
    public bool isUnitDraftChest => type is >= RewardType.UnitDraftChestSmall and <= RewardType.UnitDraftChestBig;
    public bool isVeskShards => type is >= RewardType.VeskShardsSmall and <= RewardType.VeskShardsBig;

    /// <summary>Null for an unknown id. Not cached, unlike <see cref="Rewards.GetReward"/>.</summary>
    public static Reward? Create(int id) =>
        ServerConfigs.rewards?.Rewards.FirstOrDefault(row => row.Id == id) is { } row ? new Reward(row.Id, row.RewardType) : null;

    /// <summary>Contains skins, and the player already has all of them.</summary>
    public bool HasOnlyOwnedSkins()
    {
        if (ServerConfigs.rewards is not { } tables)
            return false;
        var drops = tables.ContentCardSkins.Where(row => row.RewardId == id).Select(row => row.SkinDropId).ToHashSet();
        var looks = tables.ContentCardSkinDrops.Where(row => drops.Contains(row.SkinDropId)).Select(row => row.SkinId).ToHashSet();
        return looks.Count > 0 && looks.IsSubsetOf((Metagame.inventory.skins.Value ?? []).Select(skin => skin.data.SkinId));
    }

    /// <summary>The same reward with an amount of its own.</summary>
    public Reward Copy(int newAmount) => new(this) { amount = newAmount };

    public Configs? GetConfigsForLeague(int league) => rewardsByLeagues.GetValueOrDefault(league);

    public Configs? GetConfigsCurrentLeague() => GetConfigsForLeague(Metagame.profile.data.Value?.League ?? 0);

    /// <summary>How the reward looks; empty if its type has no entry. Packs that are shown as one reward have entries of their own.</summary>
    public RewardsConfig.RewardDescription GetDescription()
    {
        var config = RewardsConfig.instance;
        if (isPack && (config.GetPackRewardDescription(id, out var pack) || config.GetNonNFTPackRewardDescription(id, out pack)))
            return new RewardsConfig.RewardDescription
            {
                icon = pack.icon,
                color = pack.color,
                tessform = pack.popUp,
                name = pack.name,
                description = pack.description,
                sortOrder = pack.sortOrder,
            };
        return config.GetRewardDescription(type, out var description) ? description : default;
    }

    public readonly record struct CardConfig(int typeId, RewardCardDropRarityConfigProto[] rarities, int quantity);

    /// <param name="packs">How many of each reward, in the order in which they are shown.</param>
    public readonly record struct PackConfig(OrderedDictionary<int, int> packs);

    public readonly record struct ElixirDropConfig(int elixirId);
}
