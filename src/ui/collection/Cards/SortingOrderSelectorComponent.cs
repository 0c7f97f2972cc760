using Hollin;
using Hollin.Screens;
using Orrery.Meta;

namespace Orrery.UI;

/// <summary>By what a list of cards is sorted.</summary>
public enum CardsSortingOrder
{
    Tier,
    Rarity,
    Level,
}

/// <summary>Lets the player sort cards. The choice is stored, and shared by all lists.</summary>
public sealed class SortingOrderSelectorComponent : Part
{
    const string InventorySortingOrder = "inventory_sorting_order",
        InventorySortingOrderDirection = "inventory_sorting_order_direction";

    static readonly (CardsSortingOrder orderBy, TextRef name)[] sortingOrderConfigs =
    [
        (CardsSortingOrder.Tier, Texts.DeckByTier),
        (CardsSortingOrder.Rarity, Texts.DeckByRarity),
        (CardsSortingOrder.Level, Texts.DeckByLevel),
    ];

    readonly Tabs switches;
    readonly Button buttonSortingDirection;
    Action<CardsSortingOrder, bool>? onChangeSortingOrder;
    int sortingOrderIndex;
    bool sortingOrderDirection;

    public SortingOrderSelectorComponent()
    {
        var stored = Metagame.profile.localStorage;
        sortingOrderIndex = (int)((uint)stored.GetData<int>(InventorySortingOrder) % sortingOrderConfigs.Length);
        sortingOrderDirection = stored.GetData<bool>(InventorySortingOrderDirection);
        (Arrangement, Gap, Align) = (Arrangement.Row, 14, Place.Left);
        Children =
        [
            switches = new Tabs([.. sortingOrderConfigs.Select(static config => (Caption)config.name)]),
            buttonSortingDirection = new Button(icon: DirectionIcon) { Pressed = OnClickSortingDirection, Tip = Texts.DeckTurnOrder },
        ];
        switches.Selected = sortingOrderIndex;
        switches.Changed = SetSortingOrderIndex;
    }

    public CardsSortingOrder GetSortingOrder() => sortingOrderConfigs[sortingOrderIndex].orderBy;

    /// <summary>False puts the largest first.</summary>
    public bool GetSortingOrderDirection() => sortingOrderDirection;

    /// <param name="callback">Gets the new order and direction after each change by the player.</param>
    public void SetChangeSortingOrderCallback(Action<CardsSortingOrder, bool>? callback) => onChangeSortingOrder = callback;

    public void SetSortingOrderIndex(int index)
    {
        if (index == sortingOrderIndex)
            return;
        sortingOrderIndex = index;
        switches.Selected = index;
        Metagame.profile.localStorage.SetData(InventorySortingOrder, index);
        onChangeSortingOrder?.Invoke(GetSortingOrder(), sortingOrderDirection);
    }

    string DirectionIcon => sortingOrderDirection ? "SortAscending" : "SortDescending";

    void OnClickSortingDirection()
    {
        sortingOrderDirection = !sortingOrderDirection;
        Metagame.profile.localStorage.SetData(InventorySortingOrderDirection, sortingOrderDirection);
        buttonSortingDirection.IconName = DirectionIcon;
        onChangeSortingOrder?.Invoke(GetSortingOrder(), sortingOrderDirection);
    }
}
