using Cindermoor.Interop;
using Hollin.Screens;
using Orrery.Meta;
using PriceType = Cindermoor.Interop.PriceType;

namespace Orrery.UI;

/// <summary>The premium pass's rewards, its price in tokens, and a link to other prices.</summary>
public sealed class PurchasePremiumComponent : Part
{
    const int columns = 5;

    readonly ListPart<BPGroupReward> rewardList;
    readonly Button goToShopButton,
        purchaseButton;
    readonly ShopItemPriceComponent price;
    readonly CouponNoteComponent couponNote;
    readonly DisableButtonModule disable;
    Action<ShopItem>? onPurchaseClicked;
    ShopItem? tokenItem;

    public PurchasePremiumComponent()
    {
        Arrangement = Arrangement.Column;
        Width = Length.Fill;
        Gap = 40;
        Align = Place.Top;
        Children =
        [
            new Label(Texts.PassPremiumText)
            {
                Width = Length.Fill,
                Align = Place.Center,
                IsBalanced = true,
            },
            rewardList = new ListPart<BPGroupReward>(static () => new BPGroupReward())
            {
                Arrangement = Arrangement.Grid(columns),
                Width = Length.Fill,
                Gap = 18,
            },
            new Row
            {
                Width = Length.Fill,
                Gap = 30,
                Children =
                [
                    new Column
                    {
                        Width = Length.Fill,
                        Align = Place.Left,
                        Gap = 4,
                        Children = [price = new ShopItemPriceComponent(40), couponNote = new CouponNoteComponent()],
                    },
                    goToShopButton = new Button(Texts.PassPremiumToShop) { Height = 104, Pressed = GoToShop },
                    purchaseButton = new Button(Texts.ShopBuy)
                    {
                        Style = ButtonStyle.Main,
                        Width = 380,
                        Height = 104,
                        TextStyle = Theme.Title,
                        Pressed = Purchase,
                    },
                ],
            },
        ];
        disable = purchaseButton.AddModule(new DisableButtonModule());
    }

    /// <summary>Keeps the screen open.</summary>
    public bool isPurchasing => purchaseButton.IsBusy;

    public void SetInfo(IReadOnlyList<ShopItem> items, Action<ShopItem> newPurchaseClicked, IReadOnlyList<RewardUtils.GroupedReward> rewards)
    {
        onPurchaseClicked = newPurchaseClicked;
        var shopItem = items.FirstOrDefault(static item => Array.Exists(item.priceTypes, static price => !IsToken(price)));
        goToShopButton.IsShown = shopItem != null;
        goToShopButton.IconName = shopItem?.priceTypes[0].icon;
        tokenItem = items.FirstOrDefault(static item => Array.Exists(item.priceTypes, IsToken));
        purchaseButton.IsShown = price.IsShown = tokenItem != null;
        Metagame.shop.TryGetCoupon(tokenItem, out var coupon);
        couponNote.SetInfo(coupon);
        if (tokenItem != null)
            price.SetInfo(tokenItem.priceTypes[0].price, tokenItem.priceTypes[0].icon, isShortFormat: false, coupon);
        ResetPurchaseState();
        rewardList.SetItems(rewards, static (item, reward) => item.SetInfo(reward));
    }

    public void ResetPurchaseState()
    {
        bool isOwned = Metagame.quests.battlePass.HasPremium();
        purchaseButton.IsBusy = false;
        disable.SetOverrideDisableHint(isOwned ? Texts.PassPremiumOwned : Texts.ShopNoFunds);
        disable.SetDisableState(isOwned || tokenItem?.HasEnoughFundsForItem() != true);
        goToShopButton.IsInteractable = true;
    }

    void Purchase()
    {
        if (tokenItem?.HasEnoughFundsForItem() != true)
            return;
        purchaseButton.IsBusy = true;
        goToShopButton.IsInteractable = false;
        onPurchaseClicked?.Invoke(tokenItem);
    }

    void GoToShop()
    {
        goToShopButton.IsInteractable = false;
        var stack = ScreenStack.current;
        stack.Hide<PurchasePremiumBattlePassScreen>();
        stack.Hide<BattlePassScreen>();
        ShopCatalogScreen.Show(RewardType.PremiumBp);
    }

    // Prices in dollars are paid in tokens too.
    static bool IsToken(ShopItem.PriceType price) => price.price.PriceType is PriceType.CmToken or PriceType.CmTokenUsd;
}

/// <summary>A kind of reward, and its total amount.</summary>
public sealed class BPGroupReward : Part
{
    readonly RewardViewContainerComponent rewardViewContainer;
    readonly Label amountText,
        nameText;

    public BPGroupReward()
    {
        Arrangement = Arrangement.Column;
        Width = Length.Fill;
        Height = 272;
        Gap = 6;
        Align = Place.Top;
        Background = Theme.Tile;
        Padding = new Edges(12, 16);
        Children =
        [
            rewardViewContainer = new RewardViewContainerComponent(150),
            amountText = new Label(style: Theme.Value),
            nameText = new Label(style: Theme.Note)
            {
                Width = Length.Fill,
                Align = Place.Center,
                MaxLines = 2,
                IsBalanced = true,
            },
        ];
    }

    public void SetInfo(RewardUtils.GroupedReward data)
    {
        bool isKnown = RewardsConfig.instance.GetRewardDescription(data.rewardType, out var description);
        foreach (var part in Children)
            part.IsShown = isKnown;
        if (!isKnown)
            return;
        rewardViewContainer.SetInfo(description, data.rewardType, data.configs);
        amountText.Text = data.valueFrom == data.valueTo ? data.valueFrom : $"{data.valueFrom}-{data.valueTo}";
        nameText.Text = description.name;
    }
}
