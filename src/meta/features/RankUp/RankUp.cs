namespace Orrery.Meta;

/// <summary>Merges cards of a unit into one of its next rarity.</summary>
public sealed partial class RankUp : IMetagameService
{
    readonly Refetch voucherFetch;
    readonly HashSet<string> processedEarly = [];
    DateTime nextRefill;
    IDisposable? clock;
    bool updatingVouchers;

    public RankUp() => voucherFetch = new Refetch(() => RefillRankUpDiscountTagsPoolAsync(withRefill: true));

    /// <summary>Rank-ups that the server hasn't finished. Null until loaded.</summary>
    public ObservableValue<List<PendingRankUp>?> pendingRankUps { get; } = new();

    /// <summary>Discount vouchers, with an entry for each target rarity. Null until loaded.</summary>
    public ObservableValue<List<RankUpDiscountTagsPoolItemResponse>?> vouchers { get; } = new();

    /// <summary>Time until new vouchers. Published every second.</summary>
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
        return voucherFetch.FetchIfDue(left < TimeSpan.Zero);
    }

    /// <summary>Merges the cards. If the server refuses, it throws and changes nothing.</summary>
    public async Task<RankUpResult> PerformRankUp(IReadOnlyList<Card> cards)
    {
        if (Metagame.tokenChangeRate.cmRate.Value == null)
            throw new NotEnoughFoundsException();
        // So that the server can put the new card into their slot.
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
        // The message that the rank-up is finished may arrive before the answer that it is pending.
        bool isPending = result.IsPending && !processedEarly.Remove(result.RankUpId);
        if (isPending)
            AddPending(result);
        else
            inventory.AddCard(new Card(result.ResultCard));
        inventory.RefreshDecks();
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
            // The rank-up failed: the merged cards are back.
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

    // The server calculates the cost and the refund.
    static void RefreshFunds()
    {
        Metagame.inventory.UpdateWalletFromServerAsync().ForgetCall();
        Metagame.inventory.UpdateShardsFromServerAsync().ForgetCall();
        Metagame.tokens.UpdateCryptoWalletFromServerAsync().ForgetCall();
    }

    /// <summary>Vouchers refill at fixed intervals; five seconds later they are ready.</summary>
    static DateTime FindNextRefill()
    {
        ServerConfigs.TryGetRankupDiscountRefillIntervalSeconds(out var start, out int minutes);
        var frame = TimeSpan.FromMinutes(minutes);
        var now = Server.now;
        return start + frame * (Math.Floor((now - start) / frame) + 1) + TimeSpan.FromSeconds(5);
    }

    /// <param name="card">Only a preview of the result while it is pending.</param>
    public readonly record struct RankUpResult(Card card, bool isPending);
}
