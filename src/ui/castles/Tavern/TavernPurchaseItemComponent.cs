using Cindermoor.Interop;
using Hollin;
using Hollin.Screens;
using Orrery.Meta;
using Card = Orrery.Meta.Card;

namespace Orrery.UI;

/// <summary>A guest of a tavern: for hire, hired, or not available.</summary>
public sealed class TavernPurchaseItemComponent : Part
{
    const float cardWidth = 216,
        footHeight = 62;

    readonly CardComponent cardComponent;
    readonly TavernButtonBuyComponent buttonBuy;
    readonly Part halo,
        sold;
    Tavern tavern = null!;
    TavernUnit tavernUnit = null!;

    public TavernPurchaseItemComponent()
    {
        Arrangement = Arrangement.Column;
        Gap = 14;
        Align = Place.Top;
        Height = cardWidth * CardFace.Tallness + 14 + footHeight;
        Children =
        [
            halo = new Part
            {
                IsFloating = true,
                IsHiddenByDefault = true,
                Anchor = Place.Top,
                Width = cardWidth,
                Height = cardWidth * CardFace.Tallness,
            },
            cardComponent = new CardComponent(cardWidth)
            {
                view = CardComponent.View.Mana | CardComponent.View.Level | CardComponent.View.Counter,
                Pressed = ShowUnitScreen,
            },
            buttonBuy = new TavernButtonBuyComponent(isTag: true) { Height = footHeight, Pressed = ShowPurchaseScreen },
            sold = new Part
            {
                IsFloating = true,
                IsHiddenByDefault = true,
                Anchor = Place.Top,
                Offset = new float2(0, 150),
                Rotation = -9,
                Padding = new Edges(22, 8),
                Transition = Theme.PopupTransition,
                Background = new Look(
                    static (painter, area) =>
                    {
                        painter.Fill(area, Theme.Ink.WithAlpha(0.82f), 12);
                        painter.Outline(area.Inflate(-4), Theme.Mint, 4, 9);
                    }
                ),
                Children = [new Label(Texts.TavernSold, Theme.Title with { Color = Theme.Mint })],
            },
        ];
    }

    public void SetData(Tavern newTavern, int unitIndex)
    {
        (tavern, tavernUnit) = (newTavern, newTavern.Units[unitIndex]);
        cardComponent.SetData(new Card(tavernUnit.Card));
        bool isOpened = tavern.Status == Tavern.Types.TavernStatus.Opened;
        bool isBought = tavern.Status == Tavern.Types.TavernStatus.ClosedBought && tavern.ClosedWithUnit?.DropId == tavernUnit.DropId;
        halo.Background = RarityHalo.Of(tavernUnit.Card.Rarity);
        halo.IsShown = sold.IsShown = isBought;
        buttonBuy.IsShown = isOpened;
        (cardComponent.Gray, cardComponent.Opacity) = isOpened || isBought ? (0, 1) : (0.75f, 0.55f);
        if (isOpened)
            buttonBuy.SetData(tavernUnit);
    }

    void ShowUnitScreen()
    {
        var inventory = new MockInventory();
        inventory.AddCard(new Card(tavernUnit.Card));
        UnitScreen.Show(tavernUnit.Card.Id, inventory, UnitScreen.ViewType.Tavern);
    }

    void ShowPurchaseScreen() => ScreenStack.current.Show<TavernPurchaseScreen>(screen => screen.OnParametersPass(tavern, tavernUnit));
}
