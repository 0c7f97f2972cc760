using Cindermoor.Interop;
using Hollin.Screens;
using Orrery.Meta;

namespace Orrery.UI;

/// <summary>What an offer holds, what it costs, and how often it can still be had.</summary>
public sealed partial class ShopCardContentComponent : Part
{
    /// <summary>Until it is over nothing closes the offer.</summary>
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
        ShowContent(shopItem.reward, league, description);
        shopItemRestrictionInfoComponent.SetInfo(shopItem);
        ShowWhetherItCanBeBought(shopItem);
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

    // Things without a list of their own say in words what they are.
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
        descriptionText.Text = reward?.HasOnlyOwnedLooks() == true ? Texts.ShopOwnedLooks : description.description;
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
