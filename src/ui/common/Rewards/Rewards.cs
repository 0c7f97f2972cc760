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
    public static async void Show(Task<IReadOnlyList<RewardProto>> rewardsTask)
    {
        if (await Await(rewardsTask) is { } rewards)
            Show(rewards);
    }

    /// <summary>Lets a chest wait for the answer, if that kind of reward comes in one.</summary>
    public static void Show(RewardType rewardType, Task<IReadOnlyList<RewardProto>> rewardsTask) =>
        ChestScreen.Show(rewardType, rewardsTask, () => Show(rewardsTask));

    /// <returns>Null when the request has failed; the player knows it then.</returns>
    internal static async Task<IReadOnlyList<RewardProto>?> Await(Task<IReadOnlyList<RewardProto>> rewardsTask)
    {
        try
        {
            return await rewardsTask;
        }
        catch (OperationCanceledException)
        {
            return null;
        }
        catch (Exception e)
        {
            Log.Warning($"Rewards were not received: {e.Message}");
            PopupHintScreen.Show(Texts.RoadCollectFailed);
            return null;
        }
    }
}
