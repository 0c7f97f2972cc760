namespace Orrery.Meta;

/// <summary>A deck as the server knows it, with the player's edits on top. <see cref="Inventory.StoreDecksToServer"/> sends them.</summary>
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

    /// <summary>A copy of the changed slots.</summary>
    public Interop.Deck CreateDataDiff()
    {
        var diff = new Interop.Deck { Id = data.Id };
        diff.Slots.AddRange(slots.Where(slot => slot.IsChanged()).Select(slot => slot.data.Clone()));
        return diff;
    }

    /// <summary>Marks these values as stored. Later edits stay unsaved.</summary>
    public void ApplyChanges(Interop.Deck sent)
    {
        foreach (var stored in sent.Slots)
        {
            if (FindConfirmed(stored.SlotId) is { } confirmed)
                CopyCard(confirmed, stored);
        }
    }

    /// <summary>Reverts these values, which the server refused, unless they were edited again.</summary>
    public void RevertChanges(Interop.Deck sent)
    {
        foreach (var refused in sent.Slots)
            if (slots.FirstOrDefault(slot => slot.data.Equals(refused)) is { } slot && FindConfirmed(refused.SlotId) is { } confirmed)
                CopyCard(slot.data, confirmed);
    }

    /// <summary>Copies the unsaved edits of an earlier deck.</summary>
    public void CopyEdits(Deck earlier)
    {
        foreach (var edited in earlier.slots.Where(slot => slot.IsChanged()))
            if (slots.FirstOrDefault(slot => slot.data.SlotId == edited.data.SlotId) is { } slot)
                CopyCard(slot.data, edited.data);
    }

    /// <summary>Reverts edits with cards that the player no longer owns. False if there are none.</summary>
    public bool RevertLostCards()
    {
        bool isFound = false;
        foreach (var slot in slots)
        {
            if (!slot.IsChanged() || !slot.data.HasCard || slot.GetCard() is not null)
                continue;
            isFound = true;
            CopyCard(slot.data, FindConfirmed(slot.data.SlotId)!);
        }
        return isFound;
    }

    /// <summary>Removes a card that the server has already removed from its deck. False if no slot has it.</summary>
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
                CopyCard(confirmed, slot.data);
        }
        return isFound;
    }

    /// <summary>Copies the other slot's card or empty state.</summary>
    static void CopyCard(Interop.Deck.Types.Slot slot, Interop.Deck.Types.Slot other) => (slot.CardId, slot.HasCard) = (other.CardId, other.HasCard);

    Interop.Deck.Types.Slot? FindConfirmed(int slotId) => data.Slots.FirstOrDefault(slot => slot.SlotId == slotId);
}
