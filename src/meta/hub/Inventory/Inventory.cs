namespace Orrery.Meta;

/// <summary>
/// What the player owns apart from tokens. Values are null until the first load; lists are changed in place and
/// published again.
/// </summary>
public sealed partial class Inventory : IMetagameService, IInventory
{
    /// <summary>A card has gained a level or changed its skin.</summary>
    public event Action<Card>? onCardUpgrade;

    /// <summary>Only for new levels, which count for tasks.</summary>
    public event Action<Card>? onCardLevelUp;

    /// <summary>Cards have been used up.</summary>
    public event Action<IReadOnlyList<Card>>? OnCardsRemoved;

    public Wallet wallet { get; } = new();

    public ObservableValue<List<Card>?> cards { get; } = new();

    /// <summary>Cards locked by the leaderboard, by card id.</summary>
    public ObservableValue<Dictionary<string, CardLock>?> cardLocks { get; } = new();

    /// <summary>The current deck with the player's edits.</summary>
    public ObservableValue<Deck?> deck { get; } = new();

    public ObservableValue<List<CardSkin>?> skins { get; } = new();

    /// <summary>One entry for each unit.</summary>
    public ObservableValue<List<Shard>?> shards { get; } = new();

    public ObservableValue<List<Lord>?> lords { get; } = new();

    /// <summary>Sent to matchmaking.</summary>
    public int CurrentCardDeckId => deck.Value?.data.Id ?? 0;

    public async Task OnGameLoad()
    {
        await Update(keepsEdits: false);
        Metagame.rewards.onRewardsReceived += OnRewardsReceived;
        var events = Server.events;
        events.cardAddedEvent += OnCardAdded;
        events.cardRemovedEvent += OnCardRemoved;
        events.cardSkinAddedEvent += OnCardSkinAdded;
        events.cardSkinRemovedEvent += OnCardSkinRemoved;
        events.lordAddedEvent += OnLordAdded;
        events.lordRemovedEvent += OnLordRemoved;
        events.lordUpdateEvent += OnLordUpdate;
    }

    public Task OnGameUnload()
    {
        Metagame.rewards.onRewardsReceived -= OnRewardsReceived;
        var events = Server.events;
        events.cardAddedEvent -= OnCardAdded;
        events.cardRemovedEvent -= OnCardRemoved;
        events.cardSkinAddedEvent -= OnCardSkinAdded;
        events.cardSkinRemovedEvent -= OnCardSkinRemoved;
        events.lordAddedEvent -= OnLordAdded;
        events.lordRemovedEvent -= OnLordRemoved;
        events.lordUpdateEvent -= OnLordUpdate;
        return Task.CompletedTask;
    }

    public void Tick(long tick) { }

    public Card? GetCard(string id) => cards.Value?.Find(card => card.data.Id == id);

    public Card? GetCardByUnitId(int unitId, Rarity rarity) => cards.Value?.Find(card => card.data.UnitId == unitId && card.data.Rarity == rarity);

    public Shard? GetShard(int typeId) => shards.Value?.Find(shard => shard.TypeId == typeId);

    public void SetDirtyCardsAndDeck()
    {
        cards.Republish();
        deck.Republish();
    }

    public bool HasAnyNft() => lords.Value is { Count: > 0 } || skins.Value is { Count: > 0 } || cards.Value?.Exists(card => card.data.IsNft) == true;
}
