namespace Orrery.Meta;

/// <summary>
/// The one way by which what the server has granted reaches the services that hold it, and the models of all
/// configured rewards.
/// </summary>
public sealed class Rewards : IMetagameService
{
    readonly Dictionary<int, Reward> rewardsCache = [];

    /// <summary>Raised once for each answer that grants something; the inventory hears it first. Handlers run before the caller goes on.</summary>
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
        Forget();
        return Task.CompletedTask;
    }

    /// <summary>The next configuration may give them other contents.</summary>
    public void Forget() => rewardsCache.Clear();

    public void Tick(long tick) { }

    /// <summary>Call it with the rewards of an answer, exactly once.</summary>
    public void OnRewardsReceived(IReadOnlyList<RewardProto>? rewards)
    {
        if (rewards is not null)
            onRewardsReceived?.Invoke(rewards);
    }

    /// <summary>The same object for all who ask; copy it before you change its amount. None for an id that isn't configured.</summary>
    public Reward? GetReward(int id)
    {
        if (id < 1)
            return null;
        if (!rewardsCache.TryGetValue(id, out var reward) && (reward = Reward.Create(id)) is not null)
            rewardsCache[id] = reward;
        return reward;
    }

    /// <summary>What is shown for a pack, as reward ids and how many of each: the pack itself when it has a picture, else its content.</summary>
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
