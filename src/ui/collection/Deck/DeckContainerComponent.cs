using Hollin;
using Hollin.Screens;
using Orrery.Meta;
using Card = Orrery.Meta.Card;

namespace Orrery.UI;

/// <summary>A deck's slots side by side, grouped by tier.</summary>
public sealed class DeckContainerComponent : Part
{
    readonly ListPart<DeckGroupComponent> list;

    public DeckContainerComponent(float cardWidth = 184) =>
        Children = [list = new ListPart<DeckGroupComponent>(() => new DeckGroupComponent(cardWidth)) { Arrangement = Arrangement.Row, Gap = 44 }];

    public IEnumerable<DeckSlotComponent> slots => list.Items.SelectMany(static group => group.slots);

    /// <param name="slots">Keep their order within a tier.</param>
    /// <param name="inventory">Owns their cards.</param>
    public void SetInfo(IEnumerable<Deck.Slot> slots, Action<DeckSlotComponent> onSlotClick, IInventory inventory)
    {
        var groups = slots.GroupBy(static slot => slot.GetTier()).OrderBy(static group => group.Key).ToArray();
        list.SetItems(groups, (item, group) => item.SetInfo([.. group], group.Key, onSlotClick, inventory));
    }

    /// <summary>Slots that fit the card wiggle; others turn grey.</summary>
    public void HighlightSuitableSlots(Card card)
    {
        foreach (var slot in slots)
            if (slot.slot!.CanSetCard(card))
                slot.SetHighlight(true);
            else
                slot.Dim(true);
    }

    public void ResetHighlight()
    {
        foreach (var slot in slots)
        {
            slot.SetHighlight(false);
            slot.Dim(false);
        }
    }

    public void OnCardChanged()
    {
        foreach (var listener in Modules)
            (listener as ChangesListenerModule)?.OnChange();
    }
}

/// <summary>The slots of one tier, under a heading.</summary>
public sealed class DeckGroupComponent : Part
{
    readonly ListPart<DeckSlotComponent> list;
    readonly Label tierText;

    public DeckGroupComponent(float cardWidth)
    {
        // Room for cards that are lifted.
        (Arrangement, Gap) = (Arrangement.Column, 24);
        Children =
        [
            new Row
            {
                Width = Length.Fill,
                Gap = 12,
                Children =
                [
                    tierText = new Label(style: Theme.Heading with { Size = 24, Color = Theme.Amber }),
                    new Part
                    {
                        Width = Length.Fill,
                        Height = 2,
                        Background = Theme.Amber.WithAlpha(0.35f),
                    },
                ],
            },
            list = new ListPart<DeckSlotComponent>(() => new DeckSlotComponent(cardWidth))
            {
                Arrangement = Arrangement.Row,
                Gap = 20,
                Modules = [new TutorialListTagComponentModule("deck-cards") { highlightSizeOffset = new float2(14, 42) }],
            },
        ];
    }

    public IReadOnlyList<DeckSlotComponent> slots => list.Items;

    public void SetInfo(IReadOnlyList<Deck.Slot> slots, int tier, Action<DeckSlotComponent> onSlotClick, IInventory inventory)
    {
        tierText.Text = Texts.DeckTier.With(StringFormatUtils.TierToString(tier));
        list.SetItems(slots, (item, slot) => item.SetInfo(slot, onSlotClick, inventory));
    }
}
