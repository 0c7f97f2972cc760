using Backend.Accounts;
using Backend.Rules;
using Cindermoor.Interop;

namespace Orrery.Benchmarks.Year;

/// <summary>Watches the server: nothing that was won may go without a word, and nothing may come or go by itself without one.</summary>
sealed class Promises
{
    readonly List<string> broken = [];

    /// <summary>What the player was told in the news, and given with them.</summary>
    public int Told { get; private set; }

    public IEnumerable<string> Broken => broken;

    /// <param name="isAsked">The player has called for something, and the answer shows what he got.</param>
    public void Watch(PlayerState before, PlayerState after, bool isAsked)
    {
        var news = after.News.ExceptBy(before.News.Select(one => one.Id), one => one.Id).ToList();
        Told += news.Count(one => one.Rewards.Count > 0);
        var lost = LostWith(before, after).ToList();
        if (lost.Count > 0 && news.TrueForAll(one => one.Rewards.Count == 0))
            broken.Add($"Gone without a word: {string.Join(", ", lost)}");
        if (after.Lords.Count > before.Lords.Count && news.Count == 0)
            broken.Add("A lord has come, and nobody has said so");
        if (isAsked)
            return;
        foreach (var card in before.Cards.ExceptBy(after.Cards.Select(card => card.Id), card => card.Id))
            broken.Add($"A card has gone by itself: {card.Id}");
        if (before.Gifts.Keys.Except(after.Gifts.Keys).Any())
            broken.Add("A gift has gone by itself");
        var rewards = news.SelectMany(one => one.Rewards).ToList();
        var (came, shown) = (Gains(before, after), Sum(rewards));
        if (came != shown)
            broken.Add($"Came by itself: {came}. The news told of {shown}");
    }

    /// <summary>Rewards that he had earned and not taken, and can't open any more.</summary>
    static IEnumerable<string> LostWith(PlayerState before, PlayerState after)
    {
        foreach (var board in before.Quests.ExceptBy(after.Quests.Select(KeyOf), KeyOf))
            if (board.Type == QuestType.BountyBoard ? board.Score > 0 : board.Points.Any(point => !point.Taken))
                yield return $"{board.Type} {board.Season}";
        // He is alone, so that he wins whatever he takes part in.
        foreach (var tour in before.Tours.ExceptBy(after.Tours.Select(KeyOf), KeyOf))
            if (!tour.RewardsTaken && tour.Score > 0 && !Leaderboard.WinsNothing(tour))
                yield return $"tour {tour.Season}.{tour.Tour}";
    }

    static (QuestType, int, int) KeyOf(QuestState board) => (board.Type, board.Season, board.Tour);

    static (int, int) KeyOf(TourStanding tour) => (tour.Season, tour.Tour);

    static Goods Gains(PlayerState before, PlayerState after) =>
        new(
            Wallet.Balance(after, CurrencyType.Gold) - Wallet.Balance(before, CurrencyType.Gold),
            Wallet.Balance(after, CurrencyType.Essence) - Wallet.Balance(before, CurrencyType.Essence),
            Wallet.Balance(after, CurrencyType.VeskShard) - Wallet.Balance(before, CurrencyType.VeskShard),
            after.Shards.Sum(shard => shard.Amount) - before.Shards.Sum(shard => shard.Amount),
            after.Cards.Count - before.Cards.Count,
            after.Skins.Count - before.Skins.Count,
            (decimal)(Wallet.Tokens(after) - Wallet.Tokens(before) + Deposits(after) - Deposits(before)).ToEther()
        );

    static Goods Sum(List<RewardProto> rewards) =>
        new(
            Coins(rewards, CurrencyType.Gold),
            Coins(rewards, CurrencyType.Essence),
            Coins(rewards, CurrencyType.VeskShard),
            rewards.Sum(reward => reward.CardFragmentReward?.FragmentCount ?? 0),
            rewards.Count(reward => reward.CardReward is not null),
            rewards.Count(reward => reward.SkinReward is not null),
            rewards.Sum(reward => reward.TokenReward is { } tokens ? (decimal)TokenValue.Deserialize(tokens.Amount).ToEther() : 0)
        );

    static int Coins(List<RewardProto> rewards, CurrencyType type) =>
        rewards.Sum(reward => reward.CurrencyReward is { } coins && coins.Type == type ? coins.Amount : 0);

    static TokenValue Deposits(PlayerState player) =>
        player.OffChainVouchers.Where(voucher => !voucher.Claimed).Aggregate(TokenValue.Zero, (sum, one) => sum + TokenValue.Deserialize(one.Token.Amount));

    sealed record Goods(int Gold, int Essence, int Vesk, int Shards, int Cards, int Looks, decimal Tokens);
}
