using Cindermoor.Interop;
using Hollin;

namespace Orrery.UI;

/// <summary>Shows the player what he has just received. Callers don't wait for it.</summary>
public static class Rewards
{
    /// <summary>An empty list, or none, shows nothing.</summary>
    public static void Show(IReadOnlyList<RewardProto>? rewards)
    {
        if (rewards is { Count: > 0 })
            RewardScreen.Show(rewards);
    }

    /// <summary>Shows them when the request has been answered. When it fails, a hint tells the player.</summary>
    /// <returns>The same rewards, or null when the request has failed; the player knows it then.</returns>
    public static async Task<IReadOnlyList<RewardProto>?> Show(Task<IReadOnlyList<RewardProto>> request)
    {
        var rewards = await OrHint(request);
        Show(rewards);
        return rewards;
    }

    /// <summary>The same, but a chest waits for the answer if that kind of reward comes in one.</summary>
    public static Task<IReadOnlyList<RewardProto>?> Show(RewardType kind, Task<IReadOnlyList<RewardProto>> request)
    {
        var rewards = OrHint(request);
        ChestScreen.Show(kind, rewards, () => ShowLater(rewards).Forget());
        return rewards;
    }

    static async Task ShowLater(Task<IReadOnlyList<RewardProto>?> rewards) => Show(await rewards);

    /// <returns>Null when the request has failed.</returns>
    static async Task<IReadOnlyList<RewardProto>?> OrHint(Task<IReadOnlyList<RewardProto>> request)
    {
        try
        {
            return await request;
        }
        catch (Exception e)
        {
            PopupHintScreen.ShowTrouble(e, "Rewards were not received", Texts.RoadCollectFailed);
            return null;
        }
    }
}
