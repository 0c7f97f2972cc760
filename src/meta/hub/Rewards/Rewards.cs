namespace Orrery.Meta;

/// <summary>Passes granted rewards to the services that store them, and caches the models of configured rewards.</summary>
public sealed class Rewards : IMetagameService
{
    readonly Dictionary<int, Reward> rewardsCache = [];

    /// <summary>Raised once per answer with rewards, before the caller continues. The inventory's handler runs first.</summary>
    public event Action<IReadOnlyList<RewardProto>>? onRewardsReceived;

    public Task OnGameLoad()
    {
        foreach (var row in ServerConfigs.rewards?.Rewards ?? [])
            GetReward(row.Id);
        return Task.CompletedTask;
    }

    public Task OnGameUnload()
    {
        onRewardsReceived = null;
        ClearCache();
        return Task.CompletedTask;
    }

    /// <summary>Call it when the configuration changes.</summary>
    public void ClearCache() => rewardsCache.Clear();

    public void Tick(long tick) { }

    /// <summary>Call it with the rewards of an answer, exactly once.</summary>
    public void OnRewardsReceived(IReadOnlyList<RewardProto>? rewards)
    {
        if (rewards is not null)
            onRewardsReceived?.Invoke(rewards);
    }

    /// <summary>Returns a shared object: copy it before changing its amount. Null for an unknown id.</summary>
    public Reward? GetReward(int id)
    {
        if (id < 1)
            return null;
        if (!rewardsCache.TryGetValue(id, out var reward) && (reward = Reward.Create(id)) is not null)
            rewardsCache[id] = reward;
        return reward;
    }

    /// <summary>Ids and numbers of the rewards shown for a pack: the pack itself if it has a picture, else its content.</summary>
    public OrderedDictionary<int, int> Unpack(int packId)
    {
        var content = new OrderedDictionary<int, int>();
        if (RewardsConfig.instance.GetPackRewardDescription(packId, out _))
        {
            content[packId] = 1;
            return content;
        }
        foreach (var pack in GetReward(packId)?.GetConfigsCurrentLeague()?.packs ?? [])
        foreach (var (id, count) in pack.packs)
            content[id] = content.GetValueOrDefault(id) + count;
        return content;
    }
}
