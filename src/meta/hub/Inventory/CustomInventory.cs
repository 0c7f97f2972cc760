namespace Orrery.Meta;

/// <summary>The arcade's cards: the server deals a deck to everybody and changes it from time to time.</summary>
public sealed class CustomInventory : IMetagameService, IInventory
{
    public ObservableValue<List<Card>?> cards { get; } = new();
    public ObservableValue<Deck?> deck { get; } = new();

    /// <summary>When the server changes the deck, in UTC.</summary>
    public ObservableValue<DateTime> nextUpdate { get; } = new();

    public Task OnGameLoad() => UpdateFromServerAsync();

    public Task OnGameUnload() => Task.CompletedTask;

    public void Tick(long tick) { }

    public Card? GetCard(string id) => cards.Value?.Find(card => card.data.Id == id);

    public Card? GetCardByUnitId(int unitId, Rarity rarity) => cards.Value?.Find(card => card.data.UnitId == unitId && card.data.Rarity == rarity);

    public bool HasSkinsForUnit(int unitId) => false;

    public List<CardSkin> GetSkinsByUnitId(int unitId) => [];

    public void SetDirtyCardsAndDeck()
    {
        cards.Republish();
        deck.Republish();
    }

    public Task SetCardSkinAsync(string cardId, bool hasSkin, string skinId) =>
        Task.FromException(new InvalidOperationException("Cannot set skin for custom card and custom inventory"));

    public Task UpgradeCardAsync(string cardId) => Task.FromException(new InvalidOperationException("Cannot upgrade custom card and custom inventory"));

    /// <summary>True if the deck was due and has been updated.</summary>
    public async Task<bool> UpdateFromServerAsyncIfNeeded()
    {
        if (nextUpdate.Value > Server.now)
            return false;
        await UpdateFromServerAsync();
        return true;
    }

    public Task UpdateFromServerAsync() => UpdateCardsFromServerAsync();

    public async Task UpdateCardsFromServerAsync()
    {
        var answer = await Server.calls.inventory.GetArcadeModeDeckAsync(Server.Empty);
        var dealt = new Interop.Deck();
        dealt.Slots.AddRange(
            answer.Cards.Select(card => new Interop.Deck.Types.Slot
            {
                SlotId = card.Slot,
                CardId = card.Card.Id,
                HasCard = true,
            })
        );
        // Created first: it throws if a slot isn't configured, and the old cards stay.
        var newDeck = new Deck(dealt, this);
        cards.Value = [.. answer.Cards.Select(card => Card.CreateCustomCard(card.Card))];
        deck.Value = newDeck;
        nextUpdate.Value = answer.NextUpdate.ToDateTime();
    }
}
