namespace Orrery.Meta;

/// <summary>Several cards of a unit become one of its next rarity.</summary>
public sealed partial class RankUp : IMetagameService
{
    readonly Refetch refillWatch;
    readonly HashSet<string> processedEarly = [];
    DateTime nextRefill;
    IDisposable? clock;
    bool updatingVouchers;

    public RankUp() => refillWatch = new Refetch(() => RefillRankUpDiscountTagsPoolAsync(withRefill: true));

    /// <summary>The server is still at work on these. Null until loaded.</summary>
    public ObservableValue<List<PendingRankUp>?> pendingRankUps { get; } = new();

    /// <summary>What the player has for cheaper rank-ups, by the rarity that he wants. Null until loaded.</summary>
    public ObservableValue<List<RankUpDiscountTagsPoolItemResponse>?> vouchers { get; } = new();

    /// <summary>Until vouchers come back. Published every second.</summary>
    public ObservableValue<TimeSpan> timeTillRankupVoucherUpdate { get; } = new();

    public async Task OnGameLoad()
    {
        await UpdateFromServerAsync();
        Server.events.rankUpProcessedEvent += OnRankUpProcessed;
        InitAllRankUpSchemesCombinations();
        clock = Engine.current.frame.Interval(1, _ => UpdateVoucherByTimer().ForgetCall(), unscaled: true);
    }

    public Task OnGameUnload()
    {
        Server.events.rankUpProcessedEvent -= OnRankUpProcessed;
        clock?.Dispose();
        processedEarly.Clear();
        return Task.CompletedTask;
    }

    public void Tick(long tick) { }

    public Task UpdateFromServerAsync() => Task.WhenAll(UpdatePendingRankUpsFromServerAsync(), RefillRankUpDiscountTagsPoolAsync(withRefill: true));

    public async Task UpdatePendingRankUpsFromServerAsync() =>
        pendingRankUps.Value = [.. (await Server.calls.rankUp.GetPendingRankUpsAsync(Server.Empty)).PendingRankUps];

    /// <summary>Does nothing while it runs already.</summary>
    public async Task RefillRankUpDiscountTagsPoolAsync(bool withRefill)
    {
        if (updatingVouchers)
            return;
        updatingVouchers = true;
        try
        {
            var calls = Server.calls.rankUp;
            var answer = await (withRefill ? calls.RefillRankUpDiscountTagsPoolAsync(Server.Empty) : calls.GetRankUpDiscountTagsPoolAsync(Server.Empty));
            nextRefill = FindNextRefill();
            timeTillRankupVoucherUpdate.Value = nextRefill - Server.now;
            vouchers.Value = [.. answer.PoolItems];
        }
        finally
        {
            updatingVouchers = false;
        }
    }

    /// <summary>Once a second: shows the countdown, and asks for new vouchers when it is over.</summary>
    public Task UpdateVoucherByTimer()
    {
        var left = nextRefill - Server.now;
        timeTillRankupVoucherUpdate.Value = left;
        return refillWatch.Check(left < TimeSpan.Zero);
    }

    /// <summary>Merges the cards. Fails with the server's refusal, and nothing has changed then.</summary>
    public async Task<RankUpResult> PerformRankUp(IReadOnlyList<Card> cards)
    {
        if (Metagame.tokenChangeRate.cmRate.Value == null)
            throw new NotEnoughFoundsException();
        // The new card takes the place that the server knows of.
        await Metagame.inventory.StoreDecksToServerAsync();
        var request = new RankUpRequest { Cards = { cards.Select(static card => card.data.Id) } };
        var answer = await Metagame.tokenChangeRate.Buy(rate =>
        {
            request.RateId = rate;
            return Server.calls.rankUp.RankUpAsync(request);
        });
        var result = answer.Result;

        var inventory = Metagame.inventory;
        inventory.RemoveCards(cards);
        // The news that it is done may have been faster than the answer that it is under way.
        bool isPending = result.IsPending && !processedEarly.Remove(result.RankUpId);
        if (isPending)
            AddPending(result);
        else
            inventory.AddCard(new Card(result.ResultCard));
        inventory.FollowDecks();
        RefreshFunds();
        RefillRankUpDiscountTagsPoolAsync(withRefill: false).ForgetCall();
        return new RankUpResult(new Card(result.ResultCard), isPending);
    }

    public void OnRankUpProcessed(RankUpProcessed news)
    {
        var result = news.Result;
        if (pendingRankUps.Value?.RemoveAll(pending => pending.RankUpId == result.RankUpId) > 0)
            pendingRankUps.Republish();
        else
            processedEarly.Add(result.RankUpId);
        if (result.ResultCard is { } card)
            Metagame.inventory.AddCard(new Card(card));
        else
            // It has failed: the merged cards are back.
            Metagame.inventory.UpdateCardsFromServer();
        RefreshFunds();
    }

    void AddPending(Interop.RankUpResult result)
    {
        var list = pendingRankUps.Value ?? [];
        if (!list.Exists(pending => pending.RankUpId == result.RankUpId))
            list.Add(new PendingRankUp { RankUpId = result.RankUpId, Card = result.ResultCard });
        pendingRankUps.Value = list;
    }

    // What it took and gave back is the server's reckoning.
    static void RefreshFunds()
    {
        Metagame.inventory.UpdateWalletFromServerAsync().ForgetCall();
        Metagame.inventory.UpdateShardsFromServerAsync().ForgetCall();
        Metagame.tokens.UpdateCryptoWalletFromServerAsync().ForgetCall();
    }

    /// <summary>Vouchers come back in a fixed rhythm; five seconds later they are surely there.</summary>
    static DateTime FindNextRefill()
    {
        ServerConfigs.TryGetRankupDiscountRefillIntervalSeconds(out var start, out int minutes);
        var frame = TimeSpan.FromMinutes(minutes);
        var now = Server.now;
        return start + frame * (Math.Floor((now - start) / frame) + 1) + TimeSpan.FromSeconds(5);
    }

    /// <param name="card">A preview of what comes out while it is pending.</param>
    public readonly record struct RankUpResult(Card card, bool isPending);
}
