using Cindermoor.Interop;
using Hollin;
using Hollin.Screens;
using Orrery.UI;

namespace Orrery.Console;

/// <summary>Shows the reward screens with one reward of each kind.</summary>
public static class RewardScenes
{
    public static void Rewards(Scene scene)
    {
        SampleHoldings.Fill();
        RewardScreen.Show(All());
    }

    /// <summary>Opens the final list of the same rewards.</summary>
    public static void List(Scene scene)
    {
        SampleHoldings.Fill();
        RewardScreen.Show(All(), completed: static () => ScreenStack.current.Find<RewardScreen>()!.SkipAll());
    }

    /// <summary>Opens a chest whose response takes a second and a half.</summary>
    public static void Chest(Scene scene)
    {
        SampleHoldings.Fill();
        UI.Rewards.Show(RewardType.ChestBig, RewardsConsoleModule.DelayRewards(All(), 1500));
    }

    public static RewardProto[] All() =>
        [
            RewardsConsoleModule.CreateFakeGoldReward(300),
            RewardsConsoleModule.CreateFakeGoldReward(50),
            Card(4),
            RewardsConsoleModule.CreateFakeShardReward(1102, 24),
            Card(8),
            new()
            {
                ElixirReward = new() { ElixirId = 1, Amount = 2 },
            },
            new()
            {
                CurrencyReward = new() { Type = CurrencyType.Essence, Amount = 15 },
            },
            RewardsConsoleModule.CreateFakeTokenReward(1.5m),
            RewardsConsoleModule.CreateFakeVeskShards(7),
            RewardsConsoleModule.CreateFakePackReward(40),
            RewardsConsoleModule.CreateFakeIngredientReward(3, 8),
            RewardsConsoleModule.CreateFakePremiumBpReward(0, 0),
        ];

    static RewardProto Card(int number) => new() { CardReward = new() { Card = SampleHoldings.MakeCard(number) } };
}
