namespace Orrery.Meta;

// Elixirs and the deck of them. Changes show at once; the server gets one whole set at a time.
public sealed partial class Inventory
{
    /// <summary>Edits that the running call doesn't carry.</summary>
    readonly List<Action<ElixirDeck>> unsentElixirEdits = [];
    List<ElixirDeck> confirmedElixirDecks = [];
    Task storingElixirDecks = Task.CompletedTask;
    Dictionary<int, int> ingredients = [];

    public ObservableValue<List<Elixir>?> elixirs { get; } = new();

    /// <summary>The first is the current one. Each has as many slots as the configuration says.</summary>
    public ObservableValue<List<ElixirDeck>?> elixirDecks { get; } = new();

    public ElixirDeck? CurrentElixirDeck => elixirDecks.Value?.FirstOrDefault();
    public int CurrentElixirDeckId => CurrentElixirDeck?.Id ?? 0;

    public bool HasElixirInDeck(int elixirId) => CurrentElixirDeck?.Slots.Any(slot => slot.HasElixir && slot.ElixirId == elixirId) == true;

    public bool HasFreeElixirSlot() => CurrentElixirDeck?.Slots.Any(IsFree) == true;

    public int GetElixirsAmount(int elixirId) => elixirs.Value?.Find(elixir => elixir.Id == elixirId)?.Amount ?? 0;

    /// <summary>What the player has of the ingredient for this elixir. Changes with <see cref="elixirs"/>.</summary>
    public int GetIngredientsAmount(int elixirId) => ingredients.GetValueOrDefault(elixirId);

    /// <summary>So many of a kind become an elixir by themselves; 0 on servers that don't tell.</summary>
    public int ingredientsForElixir { get; private set; }

    /// <summary>Those that this version of the game lacks stay on the server.</summary>
    public async Task UpdateElixirsFromServerAsync()
    {
        var answer = await Server.calls.inventory.GetElixirsAsync(Server.Empty);
        (ingredients, ingredientsForElixir) = (answer.Ingredients.ToDictionary(), answer.IngredientsForElixir);
        elixirs.Value = [.. answer.Elixirs.Where(static elixir => ElixirsConfig.instance.HasElixirConfig(elixir.Id))];
    }

    public async Task UpdateElixirDecksFromServerAsync()
    {
        var answer = await Server.calls.inventory.GetElixirDecksAsync(Server.Empty);
        List<ElixirDeck> decks = answer.Decks.Count > 0 ? [.. answer.Decks] : [new ElixirDeck { Id = 1 }];
        NormalizeElixirDecks(decks);
        confirmedElixirDecks = Copy(decks);
        // The player's newer changes are on their way.
        if (storingElixirDecks.IsCompleted)
            elixirDecks.Value = decks;
    }

    /// <summary>Gives each deck the configured number of slots, without elixirs that this version of the game lacks.</summary>
    public static void NormalizeElixirDecks(List<ElixirDeck> decks)
    {
        int size = ServerConfigs.GetElixirDeckSize();
        foreach (var deck in decks)
        {
            foreach (var slot in deck.Slots)
                slot.HasElixir &= ElixirsConfig.instance.HasElixirConfig(slot.ElixirId);
            if (deck.Slots.Count == size)
                continue;
            var known = deck.Slots.ToArray();
            deck.Slots.Clear();
            for (int id = 0; id < size; id++)
                deck.Slots.Add(Array.Find(known, slot => slot.SlotId == id) ?? new ElixirSlot { SlotId = id });
        }
    }

    /// <summary>For the log, when they could not be stored.</summary>
    public const string elixirsStay = "The elixirs stay as they were";

    /// <summary>The last change is undone. Who hears of it tells the player why.</summary>
    public event Action<Exception>? elixirsNotStored;

    /// <summary>
    /// Takes the first empty slot, or else that of an elixir that is used up. Ends when the server knows; when it refuses, the
    /// slot is as it was.
    /// </summary>
    public Task AddElixirToDeck(int elixirId) =>
        EditElixirDeck(deck =>
        {
            if (deck.Slots.Where(IsFree).OrderBy(static slot => slot.HasElixir).FirstOrDefault() is { } free)
                (free.HasElixir, free.ElixirId) = (true, elixirId);
        });

    /// <summary>Ends when the server knows; when it refuses, the elixir is back.</summary>
    public Task RemoveElixirFromDeck(int elixirId) =>
        EditElixirDeck(deck =>
        {
            if (deck.Slots.FirstOrDefault(slot => slot.ElixirId == elixirId) is { } taken)
                taken.HasElixir = false;
        });

    /// <summary>Sends all elixir decks as they are now.</summary>
    public Task UpdateElixirDecksOnServer() => Send(Copy(elixirDecks.Value ?? []));

    bool IsFree(ElixirSlot slot) => !slot.HasElixir || GetElixirsAmount(slot.ElixirId) == 0;

    Task EditElixirDeck(Action<ElixirDeck> edit)
    {
        if (CurrentElixirDeck is not { } current)
            return Task.CompletedTask;
        edit(current);
        elixirDecks.Republish();
        unsentElixirEdits.Add(edit);
        return storingElixirDecks.IsCompleted ? storingElixirDecks = StoreElixirDecks() : storingElixirDecks;
    }

    async Task StoreElixirDecks()
    {
        while (unsentElixirEdits.Count > 0)
        {
            unsentElixirEdits.Clear();
            var sent = Copy(elixirDecks.Value!);
            try
            {
                await Send(sent);
                confirmedElixirDecks = sent;
            }
            catch (Exception e)
            {
                RestoreElixirDecks();
                if (elixirsNotStored is { } tell)
                    tell(e);
                else
                    Trouble.Report(e, elixirsStay);
            }
        }
    }

    /// <param name="decks">Nobody may change them any more: they wait for their turn, and are written down on another thread.</param>
    static async Task Send(List<ElixirDeck> decks) =>
        await Server.Change(Server.calls.inventory.SetElixirDecksAsync(new StoreElixirDecksRequest { Decks = { decks } }));

    /// <summary>What the server has refused is undone; what was changed since then stays.</summary>
    void RestoreElixirDecks()
    {
        var decks = Copy(confirmedElixirDecks);
        if (decks.Count > 0)
            foreach (var edit in unsentElixirEdits)
                edit(decks[0]);
        elixirDecks.Value = decks;
    }

    void AddElixir(int elixirId, int amount)
    {
        if (elixirs.Value?.Find(elixir => elixir.Id == elixirId) is not { } held)
        {
            Append(elixirs, new Elixir { Id = elixirId, Amount = amount });
            return;
        }
        held.Amount = Wallet.Sum(held.Amount, amount);
        elixirs.Republish();
    }

    // The elixir that they make comes as a reward of its own.
    void AddIngredients(int elixirId, int amount)
    {
        if (ingredientsForElixir == 0)
            return;
        ingredients[elixirId] = (GetIngredientsAmount(elixirId) + amount) % ingredientsForElixir;
        elixirs.Republish();
    }

    static List<ElixirDeck> Copy(List<ElixirDeck> decks) => decks.ConvertAll(deck => deck.Clone());
}
