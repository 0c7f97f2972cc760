namespace Orrery.Meta;

/// <summary>Shows cards that nobody owns, such as an offer. They can be looked at, nothing else.</summary>
public sealed class MockInventory : IInventory
{
    public ObservableValue<List<Card>?> cards { get; } = new([]);

    /// <summary>Never one.</summary>
    public ObservableValue<Deck?> deck { get; } = new();

    public void AddCard(Card card)
    {
        cards.Value!.Add(card);
        cards.Republish();
    }

    public Card? GetCard(string id) => cards.Value!.Find(card => card.data.Id == id);

    public bool HasSkinsForUnit(int unitId) => false;

    public List<CardSkin> GetSkinsByUnitId(int unitId) => [];

    public Card GetCardByUnitId(int unitId, Rarity rarity) => throw LooksOnly();

    public void SetDirtyCardsAndDeck() => throw LooksOnly();

    public Task SetCardSkinAsync(string cardId, bool hasSkin, string skinId) => throw LooksOnly();

    public Task UpgradeCardAsync(string cardId) => throw LooksOnly();

    static NotSupportedException LooksOnly() => new("Cards of a preview can only be looked at.");
}
