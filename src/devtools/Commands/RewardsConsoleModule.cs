using Cindermoor.Interop;
using Hollin;
using Hollin.Screens;
using Orrery.App;
using Orrery.Meta;
using Orrery.UI;

namespace Orrery.Console;

/// <summary>Creates sample rewards and shows them as if the server had granted them.</summary>
public sealed class RewardsConsoleModule : ConsoleModule
{
    public override string Alias => "rewards";
    public override string Help => "Reward UI module";

    [ConsoleCommand, QuickLink("Reward UI/Small Chest")]
    public static void OpenSmallChest() => Show(RewardType.ChestSmall, 1500, CreateFakeGoldReward(100));

    [ConsoleCommand, QuickLink("Reward UI/Medium Chest")]
    public static void OpenMediumChest() => Show(RewardType.ChestMedium, 1500, TwoRewards());

    [ConsoleCommand, QuickLink("Reward UI/Big Chest")]
    public static void OpenBigChest() => Show(RewardType.ChestBig, 1500, MultipleRewards());

    [ConsoleCommand, QuickLink("Reward UI/Show Gold Reward")]
    public static void ShowGoldReward() => Show(RewardType.GoldBig, 1000, CreateFakeGoldReward(100));

    [ConsoleCommand, QuickLink("Reward UI/Show Card Reward")]
    public static void ShowCardReward() => Show(RewardType.GoldBig, 1000, CreateFakeCardReward());

    [ConsoleCommand, QuickLink("Reward UI/Show Skin Reward")]
    public static void ShowSkinChest() => Show(RewardType.CardSkin, 1500, CreateFakeSkinReward());

    [ConsoleCommand, QuickLink("Reward UI/Show Skin Reward Medium")]
    public static void ShowSkinChestMedium() => Show(RewardType.SkinChestMedium, 1500, CreateFakeSkinReward());

    [ConsoleCommand, QuickLink("Reward UI/Show Two Rewards")]
    public static void ShowTwoReward() => Show(RewardType.GoldBig, 1000, TwoRewards());

    [ConsoleCommand, QuickLink("Reward UI/Show Multiple Rewards")]
    public static void ShowMultipleRewards() => Show(RewardType.GoldBig, 1000, MultipleRewards());

    [ConsoleCommand, QuickLink("Reward UI/Show VeskShards")]
    public static void ShowVeskShards() => Show(RewardType.GoldBig, 1000, CreateFakeGoldReward(100), CreateFakeVeskShards(100));

    [ConsoleCommand, QuickLink("Reward UI/Show Premium BP")]
    public static void ShowPremiumBpReward() => Show(RewardType.PremiumBp, 1000, CreateFakePremiumBpReward(0, 0));

    [ConsoleCommand, QuickLink("Reward UI/Show Pack Rewards")]
    public static void ShowPackRewards() =>
        Show(
            RewardType.None,
            1000,
            CreateFakePackReward(40),
            CreateFakePackReward(41),
            CreateFakePackReward(42),
            CreateFakePackReward(43),
            CreateFakePackReward(32)
        );

    [ConsoleCommand("<season> <tour> <division> <rewardsAmount>"), QuickLink("Reward UI/Leaderboard Rewards")]
    public static void ShowLeaderboardRewards(int season, int tour, int division, int rewardsAmount)
    {
        ScreenStack.current.Hide<ConsoleScreen>();
        SeasonRewardsScreen.Show(
            new()
            {
                season = season,
                tour = tour,
                division = division,
                place = 1,
                score = 666,
                userAvatar = new() { BasicAvatarIndex = 1 },
                rewards =
                    rewardsAmount < 1 ? null : [.. Enumerable.Repeat(new Leaderboards.RewardGroupedDataLeaderboard(Reward.Create(41)!, 10, 0), rewardsAmount)],
            }
        );
    }

    [ConsoleCommand("A card as it looks after its way up"), QuickLink("Reward UI/Show Card Rankup Reward")]
    public static void CreateFakeCardRankupReward()
    {
        ScreenStack.current.Hide<ConsoleScreen>();
        var cards = Metagame.inventory.cards.Value?.Where(static card => card.data.Type == UnitType.Unit).ToArray() ?? [];
        if ((Any(cards.Where(static card => card.data.Perks.Count > 0)) ?? Any(cards)) is { } card)
            RankupUnitScreen.Show(card.data);
    }

    public static RewardProto CreateFakeGoldReward(int amount) =>
        new()
        {
            CurrencyReward = new() { Type = CurrencyType.Gold, Amount = amount },
        };

    public static RewardProto CreateFakeVeskShards(int amount) =>
        new()
        {
            CurrencyReward = new() { Type = CurrencyType.VeskShard, Amount = amount },
        };

    public static RewardProto CreateFakeTokenReward(decimal amount) => new() { TokenReward = new() { Amount = TokenHelper.FromEther(amount) } };

    public static RewardProto CreateFakeShardReward(int typeId, int count) =>
        new()
        {
            CardFragmentReward = new() { TypeId = typeId, FragmentCount = count },
        };

    public static RewardProto CreateFakePremiumBpReward(int season, int tour) =>
        new()
        {
            PbpReward = new() { Season = season, Tour = tour },
        };

    public static RewardProto CreateFakeIngredientReward(int ingredientId, int amount) =>
        new()
        {
            IngredientReward = new() { IngredientId = ingredientId, Amount = amount },
        };

    public static RewardProto CreateFakePackReward(int packId) => new() { PackReward = new() { PackId = packId } };

    /// <summary>A reward for a card that the player owns. Empty if they own none.</summary>
    public static RewardProto CreateFakeCardReward() =>
        Any(Metagame.inventory.cards.Value?.Where(static c => c.data.Type == UnitType.Unit)) is { } card
            ? new() { CardReward = new() { Card = card.data } }
            : new RewardProto();

    public static RewardProto CreateFakeSkinReward() =>
        Any(Metagame.inventory.skins.Value) is { } skin ? new() { SkinReward = new() { Skin = skin.data } } : new RewardProto();

    /// <summary>One reward of each kind, some of them twice.</summary>
    public static RewardProto[] MultipleRewards() =>
        [
            CreateFakeGoldReward(100),
            CreateFakeTokenReward(100),
            CreateFakeGoldReward(100),
            CreateFakeCardReward(),
            CreateFakeShardReward(AnyUnit(), 3),
            CreateFakeShardReward(AnyUnit(), 4),
            CreateFakeCardReward(),
            CreateFakePremiumBpReward(0, 0),
            CreateFakeSkinReward(),
            CreateFakeIngredientReward(1, 10),
            CreateFakeIngredientReward(3, 8),
            CreateFakeIngredientReward(5, 15),
            CreateFakeIngredientReward(6, 21),
            CreateFakeIngredientReward(7, 54),
        ];

    static RewardProto[] TwoRewards() => [CreateFakeGoldReward(100), CreateFakeShardReward(AnyUnit(), 3)];

    static void Show(RewardType type, int delayMs, params RewardProto[] rewards)
    {
        ScreenStack.current.Hide<ConsoleScreen>();
        UI.Rewards.Show(type, DelayRewards(rewards, delayMs));
    }

    /// <summary>Simulates a request to the server.</summary>
    public static async Task<IReadOnlyList<RewardProto>> DelayRewards(IReadOnlyList<RewardProto> rewards, int delayMs)
    {
        await Engine.current.frame.Delay(delayMs / 1000f);
        return rewards;
    }

    static int AnyUnit() => ServerConfigs.units.GetFighters() is { Length: > 0 } all ? all[Engine.current.random.Range(0, all.Length)] : 0;

    static T? Any<T>(IEnumerable<T>? items)
        where T : class => items?.ToArray() is { Length: > 0 } all ? all[Engine.current.random.Range(0, all.Length)] : null;
}
