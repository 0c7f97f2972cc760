using Cindermoor.Interop;
using Hollin.Screens;
using Orrery.Meta;

namespace Orrery.UI;

/// <summary>An offer's content, its price, and how often it can still be bought.</summary>
public sealed partial class ShopCardContentComponent : Part
{
    /// <summary>Keeps the offer open meanwhile.</summary>
    public bool isPurchasing { get; private set; }

    public void SetInfo(ShopItem shopItem, Action purchaseCallback)
    {
        SetPurchasingState(false);
        int league = Metagame.profile.data.Value?.League ?? 0;
        var description = shopItem.reward?.GetDescription() ?? default;
        UpdateBodyContent(league, description, description.type);
        rewardViewContainer.SetInfo(description, shopItem.reward?.id ?? 0);
        Metagame.shop.TryGetCoupon(shopItem, out var coupon);
        itemPrices.SetItems(
            shopItem.priceTypes.Length,
            (row, i) =>
            {
                row.isAdditionalPrice = i > 0;
                row.SetInfo(shopItem.priceTypes[i].price, shopItem.priceTypes[i].icon, isShortFormat: false, coupon);
            }
        );
        couponNote.SetInfo(coupon);
        ShowContent(shopItem.reward, league, description);
        shopItemRestrictionInfoComponent.SetInfo(shopItem);
        ShowWhetherItCanBeBought(shopItem);
        bool isFree = shopItem.priceTypes.All(type => Shop.ApplyCoupon(type.price, coupon).UniversalValue == 0);
        purchaseButton.Text = isFree ? Texts.ShopCollect : Texts.ShopBuy;
        purchaseButton.Pressed = purchaseCallback;
    }

    public void SetPurchasingState(bool purchasing) => isPurchasing = purchaseButton.IsBusy = purchasing;

    public void CloseWindow()
    {
        if (!isPurchasing)
            ScreenStack.current.Hide<ShopCardScreen>();
    }

    void UpdateBodyContent(int league, in RewardsConfig.RewardDescription description, RewardType rewardType)
    {
        bool isPass = rewardType == RewardType.PremiumBp;
        leaguePill.IsShown = !isPass;
        leagueTextComponent.SetInfo(league);
        var season = isPass ? Metagame.quests.battlePass.GetCurrentSeason() : null;
        nameTitleText.IsShown = !isPass || season != null;
        nameTitleText.Text = season != null ? Texts.ShopPass.With(season.id) : description.name;
        ShowLight(description.color);
    }

    // Rewards without a panel of their own have a description.
    void ShowContent(Reward? reward, int league, in RewardsConfig.RewardDescription description)
    {
        Part? panel = reward switch
        {
            { isChestNft: true } => unitDropContentComponent.SetInfo(reward, league),
            { isPremiumBattlePass: true } => battlePassDropContentComponent,
            { isShards: true } => shardsDropContentComponent.SetInfo(reward),
            { isVeskShards: true } => veskShardsDropContentComponent.SetInfo(reward),
            { isCurrency: true } => goldDropContentComponent.SetInfo(reward),
            { isToken: true } or { isTokens: true } => tokensContent.SetInfo(reward),
            { isSpecialShards: true } => fighterShardsContent.SetInfo(reward),
            { isPack: true } => parcelContent.SetInfo(reward),
            _ => null,
        };
        foreach (var other in panels)
            other.IsShown = other == panel;
        descriptionText.IsShown = panel != unitDropContentComponent;
        descriptionText.Text = reward?.HasOnlyOwnedSkins() == true ? Texts.ShopOwnedLooks : description.description;
    }

    void ShowWhetherItCanBeBought(ShopItem shopItem)
    {
        bool hasFunds = shopItem.HasEnoughFundsForItem(),
            isAvailable = true;
        if (Metagame.shop.shopAvailability.Value.TryGetValue(shopItem.sku, out var availability))
        {
            isAvailable = availability.IsAvailable;
            disable.SetOverrideDisableHint(
                isAvailable ? null
                : availability.NextResetTime is null ? Texts.ShopNotYet
                : Texts.ShopSoldOut
            );
        }
        disable.SetDisableState(!hasFunds || !isAvailable);
    }
}
