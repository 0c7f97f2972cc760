namespace Orrery.Meta;

/// <summary>
/// Cards and the deck made of them: the player's own, the arcade's, or those of a preview. Values are changed in place
/// and published again, so a subscriber hears of each change.
/// </summary>
public interface IInventory
{
    /// <summary>Null until it has been loaded.</summary>
    ObservableValue<List<Card>?> cards { get; }

    /// <inheritdoc cref="cards"/>
    ObservableValue<Deck?> deck { get; }

    Card? GetCard(string id);

    /// <param name="unitId">The id with its rarity, such as 1101.</param>
    Card? GetCardByUnitId(int unitId, Rarity rarity);

    bool HasSkinsForUnit(int unitId);

    /// <summary>Skins fit all rarities of a unit.</summary>
    List<CardSkin> GetSkinsByUnitId(int unitId);

    /// <summary>Publishes both again after a change in place.</summary>
    void SetDirtyCardsAndDeck();

    /// <summary>Throws if the server refuses; the card is unchanged then.</summary>
    Task SetCardSkinAsync(string cardId, bool hasSkin, string skinId);

    /// <summary>Buys one level. If the server refuses, it throws and nothing is paid.</summary>
    Task UpgradeCardAsync(string cardId);
}
