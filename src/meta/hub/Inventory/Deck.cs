namespace Orrery.Meta;

/// <summary>
/// A deck as the server knows it, and over it the player's edits, which the server learns of by
/// <see cref="Inventory.StoreDecksToServer"/>.
/// </summary>
public sealed partial class Deck
{
    /// <param name="data">None for a player without a deck.</param>
    public Deck(Interop.Deck? data, IInventory inventory)
    {
        this.data = data ?? new Interop.Deck();
        slots = [.. this.data.Slots.Select(slot => new Slot(this, slot.Clone(), inventory))];
    }

    /// <summary>What the server has confirmed.</summary>
    public Interop.Deck data { get; }

    /// <summary>In the server's order.</summary>
    public IReadOnlyList<Slot> slots { get; }

    public bool HasCardId(string cardId) => slots.Any(slot => slot.GetCardId() == cardId);

    public bool HasChanges() => slots.Any(slot => slot.IsChanged());

    public static bool GetSlotConfig(int slotId, out DeckSlotConfigProto? config)
    {
        config = ServerConfigs.units?.DeckSlots.FirstOrDefault(row => row.SlotId == slotId);
        return config is not null;
    }

    /// <summary>The changed slots as they are now. Later edits don't reach it.</summary>
    public Interop.Deck CreateDataDiff()
    {
        var diff = new Interop.Deck { Id = data.Id };
        diff.Slots.AddRange(slots.Where(slot => slot.IsChanged()).Select(slot => slot.data.Clone()));
        return diff;
    }

    /// <summary>The server has taken these values. What was edited since then stays a change.</summary>
    public void ApplyChanges(Interop.Deck sent)
    {
        foreach (var stored in sent.Slots)
        {
            if (FindConfirmed(stored.SlotId) is { } confirmed)
                Put(confirmed, stored);
        }
    }

    /// <summary>The server has refused these values. What was edited since then stays a change.</summary>
    public void TakeBack(Interop.Deck sent)
    {
        foreach (var refused in sent.Slots)
            if (slots.FirstOrDefault(slot => slot.data.Equals(refused)) is { } slot && FindConfirmed(refused.SlotId) is { } confirmed)
                Put(slot.data, confirmed);
    }

    /// <summary>Takes over what the player has edited and the server doesn't know.</summary>
    public void TakeEdits(Deck earlier)
    {
        foreach (var edited in earlier.slots.Where(slot => slot.IsChanged()))
            if (slots.FirstOrDefault(slot => slot.data.SlotId == edited.data.SlotId) is { } slot)
                Put(slot.data, edited.data);
    }

    /// <summary>Undoes edits with cards that the player has no more. False when there are none.</summary>
    public bool DropLostCards()
    {
        bool isFound = false;
        foreach (var slot in slots)
        {
            if (!slot.IsChanged() || !slot.data.HasCard || slot.GetCard() is not null)
                continue;
            isFound = true;
            Put(slot.data, FindConfirmed(slot.data.SlotId)!);
        }
        return isFound;
    }

    /// <summary>The server has taken the card away: it leaves its slots, there and here. False when no slot has it.</summary>
    public bool UnequipCard(string cardId)
    {
        bool isFound = false;
        foreach (var slot in slots)
        {
            if (slot.data.CardId != cardId)
                continue;
            isFound = true;
            slot.RemoveCard();
            if (FindConfirmed(slot.data.SlotId) is { } confirmed && confirmed.CardId == cardId)
                Put(confirmed, slot.data);
        }
        return isFound;
    }

    /// <summary>Puts the other slot's card into this one, or none.</summary>
    static void Put(Interop.Deck.Types.Slot slot, Interop.Deck.Types.Slot other) => (slot.CardId, slot.HasCard) = (other.CardId, other.HasCard);

    Interop.Deck.Types.Slot? FindConfirmed(int slotId) => data.Slots.FirstOrDefault(slot => slot.SlotId == slotId);
}
