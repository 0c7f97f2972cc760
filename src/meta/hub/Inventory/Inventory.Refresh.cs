namespace Orrery.Meta;

public sealed partial class Inventory
{
    /// <summary>Fetches everything. Throws the first failed call's error; its values stay unchanged.</summary>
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
        if (deck.Value?.RevertLostCards() == true)
            deck.Republish();
        if (HasAnyNft())
            MetagameAnalytics.OnHasAnyNft();
    }

    public async Task UpdateWalletFromServerAsync() => wallet.UpdateFromServerResponse(await Server.calls.inventory.GetCurrenciesAsync(Server.Empty));

    public async Task UpdateCardsFromServerAsync()
    {
        var answer = await Server.calls.inventory.GetCardsAsync(Server.Empty);
        ReplaceItems(cards, answer.Cards.Select(card => new Card(card)));
        await UpdateCardLocksFromServerAsync();
    }

    public async Task UpdateCardLocksFromServerAsync()
    {
        var answer = await Server.calls.inventory.GetCardLocksAsync(Server.Empty);
        cardLocks.Value = answer.CardLocks_.ToDictionary(held => held.CardId);
    }

    /// <summary>Unsaved edits of the player are lost.</summary>
    public Task UpdateDecksFromServerAsync() => UpdateDecks(keepsEdits: false);

    async Task UpdateDecks(bool keepsEdits)
    {
        var answer = await Server.calls.inventory.GetDecksAsync(Server.Empty);
        var fresh = new Deck(answer.Decks.MinBy(candidate => candidate.Id), this);
        if (keepsEdits && deck.Value is { } edited)
            fresh.CopyEdits(edited);
        deck.Value = fresh;
    }

    public async Task UpdateShardsFromServerAsync() => ReplaceItems(shards, (await Server.calls.inventory.GetShardsAsync(Server.Empty)).Shards);

    public async Task UpdateCardsSkinsFromServerAsync() =>
        ReplaceItems(skins, (await Server.calls.inventory.GetCardSkinsAsync(Server.Empty)).Skins.Select(skin => new CardSkin(skin)));

    public async Task UpdateLordsFromServerAsync() => ReplaceItems(lords, (await Server.calls.inventory.GetLordsAsync(Server.Empty)).Lords);

    /// <summary>Runs in the background. A failure is logged and changes nothing.</summary>
    public void UpdateCardsFromServer() => UpdateCardsFromServerAsync().ForgetCall();

    /// <summary>Fetches deck changes made by the server, and keeps the player's edits.</summary>
    public void RefreshDecks() => UpdateDecks(keepsEdits: true).ForgetCall();

    /// <inheritdoc cref="UpdateCardsFromServer"/>
    public void UpdateDecksFromServer() => UpdateDecksFromServerAsync().ForgetCall();

    /// <inheritdoc cref="UpdateCardsFromServer"/>
    public void UpdateCardsSkinsFromServer() => UpdateCardsSkinsFromServerAsync().ForgetCall();

    static void ReplaceItems<T>(ObservableValue<List<T>?> value, IEnumerable<T> items)
    {
        var list = value.Value ?? [];
        list.Clear();
        list.AddRange(items);
        value.Value = list;
    }
}
