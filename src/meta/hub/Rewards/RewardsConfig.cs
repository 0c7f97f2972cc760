using Hollin.Modelling;

namespace Orrery.Meta;

/// <summary>How rewards look and what they are called. Of several entries that fit, the first counts.</summary>
[SingleConfigResource("configs/Meta/RewardsConfig")]
public sealed class RewardsConfig : SingleConfig<RewardsConfig>
{
    public RewardDescription[] rewardsInfo = [];

    /// <summary>Packs that are shown as one reward. Others show their content.</summary>
    public PackRewardDescription[] packsInfo = [];

    /// <summary>The same for packs that hold no collectibles.</summary>
    public PackRewardDescription[] packsNonNftInfo = [];

    /// <summary>For rows of the leaderboard. The entry of type None stands for units.</summary>
    public RewardDescription[] leaderboardRewards = [];

    public IngredientRewardDescription[] ingredientRewards = [];

    /// <summary>Name of the icon for shards of a random unit.</summary>
    public string randomShardIcon = "";

    public bool GetRewardDescription(RewardType type, out RewardDescription description) => Find(rewardsInfo, entry => entry.type == type, out description);

    public bool GetPackRewardDescription(int packId, out PackRewardDescription description) => Find(packsInfo, entry => entry.id == packId, out description);

    public bool GetNonNFTPackRewardDescription(int packId, out PackRewardDescription description) =>
        Find(packsNonNftInfo, entry => entry.id == packId, out description);

    public bool GetLeaderboardRewardDescription(RewardType type, bool isUnit, out RewardDescription description) =>
        Find(leaderboardRewards, entry => entry.type == (isUnit ? RewardType.None : type), out description);

    public bool GetIngredientRewardDescription(int id, out IngredientRewardDescription description) =>
        Find(ingredientRewards, entry => entry.id == id, out description);

    /// <summary>Loads the models of all rewards for a screen that will show many.</summary>
    public Task LoadAllRewardTessforms(object handler) =>
        Task.WhenAll(rewardsInfo.Where(entry => !entry.tessform.isEmpty).Select(entry => entry.tessform.LoadAsync(handler)));

    public void UnloadAllRewardTessforms(object handler)
    {
        foreach (var entry in rewardsInfo)
            entry.tessform.Unload(handler);
    }

    static bool Find<T>(T[] entries, Predicate<T> fits, out T description)
        where T : struct
    {
        int index = Array.FindIndex(entries, fits);
        description = index < 0 ? default : entries[index];
        return index >= 0;
    }

    public struct RewardDescription
    {
        public RewardType type;

        /// <summary>Name of an icon, for small places.</summary>
        public string? icon;

        /// <summary>Colour of the icon, and of the light around the model.</summary>
        public Color color;

        /// <summary>The model shown when the player receives it.</summary>
        public AssetRef<ModelAsset> tessform;

        public TextRef? name;
        public TextRef? description;

        /// <summary>Lower ones stand first.</summary>
        public int sortOrder;
    }

    public struct PackRewardDescription
    {
        /// <summary>The reward's id.</summary>
        public int id;

        /// <summary>Lower ones stand first.</summary>
        public int sortOrder;

        /// <summary>Name of an icon, for small places.</summary>
        public string? icon;

        /// <summary>Colour of the icon, and of the light around the model.</summary>
        public Color color;

        /// <summary>Model for the enlarged view.</summary>
        public AssetRef<ModelAsset> popUp;

        public TextRef? name;
        public TextRef? description;
    }

    public struct IngredientRewardDescription
    {
        public int id;

        /// <summary>Lower ones stand first.</summary>
        public int sortOrder;

        public RewardType type;

        /// <summary>Name of an icon, for small places.</summary>
        public string? icon;

        /// <summary>Colour of the icon, and of the light around the model.</summary>
        public Color color;

        /// <summary>The model shown when the player receives it.</summary>
        public AssetRef<ModelAsset> tessform;

        public TextRef? name;
        public TextRef? description;
    }
}
