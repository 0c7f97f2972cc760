namespace Orrery.Meta;

public sealed partial class Inventory
{
    /// <summary>Fetches everything anew. Fails with the first call that fails; what that one would have changed stays.</summary>
    public Task UpdateFromServerAsync() => Update(keepsEdits: true);

    async Task Update(bool keepsEdits)
    {
        await UpdateDecks(keepsEdits);
        await Task.WhenAll(
            UpdateWalletFromServerAsync(),
            UpdateCardsFromServerAsync(),
            UpdateCardsSkinsFromServerAsync(),
            UpdateShardsFromServerAsync(),
            UpdateLordsFromServerAsync(),
            UpdateElixirsFromServerAsync(),
            UpdateElixirDecksFromServerAsync()
        );
        if (deck.Value?.DropLostCards() == true)
            deck.Republish();
        if (HasAnyNft())
            MetagameAnalytics.OnHasAnyNft();
    }

    public async Task UpdateWalletFromServerAsync() => wallet.UpdateFromServerResponse(await Server.calls.inventory.GetCurrenciesAsync(Server.Empty));

    public async Task UpdateCardsFromServerAsync()
    {
        var answer = await Server.calls.inventory.GetCardsAsync(Server.Empty);
        Refill(cards, answer.Cards.Select(card => new Card(card)));
        await UpdateCardLocksFromServerAsync();
    }

    public async Task UpdateCardLocksFromServerAsync()
    {
        var answer = await Server.calls.inventory.GetCardLocksAsync(Server.Empty);
        cardLocks.Value = answer.CardLocks_.ToDictionary(held => held.CardId);
    }

    /// <summary>What the player has edited and not stored is lost.</summary>
    public Task UpdateDecksFromServerAsync() => UpdateDecks(keepsEdits: false);

    async Task UpdateDecks(bool keepsEdits)
    {
        var answer = await Server.calls.inventory.GetDecksAsync(Server.Empty);
        var fresh = new Deck(answer.Decks.MinBy(candidate => candidate.Id), this);
        if (keepsEdits && deck.Value is { } edited)
            fresh.TakeEdits(edited);
        deck.Value = fresh;
    }

    public async Task UpdateShardsFromServerAsync() => Refill(shards, (await Server.calls.inventory.GetShardsAsync(Server.Empty)).Shards);

    public async Task UpdateCardsSkinsFromServerAsync() =>
        Refill(skins, (await Server.calls.inventory.GetCardSkinsAsync(Server.Empty)).Skins.Select(skin => new CardSkin(skin)));

    public async Task UpdateLordsFromServerAsync() => Refill(lords, (await Server.calls.inventory.GetLordsAsync(Server.Empty)).Lords);

    /// <summary>In the background. A failure is logged, and the cards stay as they are.</summary>
    public void UpdateCardsFromServer() => UpdateCardsFromServerAsync().ForgetCall();

    /// <summary>Cards have left the deck or come back to it on the server. What the player has edited stays.</summary>
    public void FollowDecks() => UpdateDecks(keepsEdits: true).ForgetCall();

    /// <inheritdoc cref="UpdateCardsFromServer"/>
    public void UpdateDecksFromServer() => UpdateDecksFromServerAsync().ForgetCall();

    /// <inheritdoc cref="UpdateCardsFromServer"/>
    public void UpdateCardsSkinsFromServer() => UpdateCardsSkinsFromServerAsync().ForgetCall();

    static void Refill<T>(ObservableValue<List<T>?> value, IEnumerable<T> items)
    {
        var list = value.Value ?? [];
        list.Clear();
        list.AddRange(items);
        value.Value = list;
    }
}
