namespace Orrery.Meta;

/// <summary>Read-only cards that nobody owns, such as those of an offer.</summary>
public sealed class MockInventory : IInventory
{
    public ObservableValue<List<Card>?> cards { get; } = new([]);

    /// <summary>Always null.</summary>
    public ObservableValue<Deck?> deck { get; } = new();

    public void AddCard(Card card)
    {
        cards.Value!.Add(card);
        cards.Republish();
    }

    public Card? GetCard(string id) => cards.Value!.Find(card => card.data.Id == id);

    public bool HasSkinsForUnit(int unitId) => false;

    public List<CardSkin> GetSkinsByUnitId(int unitId) => [];

    public Card GetCardByUnitId(int unitId, Rarity rarity) => throw ReadOnlyError();

    public void SetDirtyCardsAndDeck() => throw ReadOnlyError();

    public Task SetCardSkinAsync(string cardId, bool hasSkin, string skinId) => throw ReadOnlyError();

    public Task UpgradeCardAsync(string cardId) => throw ReadOnlyError();

    static NotSupportedException ReadOnlyError() => new("Cards of a preview can only be looked at.");
}
