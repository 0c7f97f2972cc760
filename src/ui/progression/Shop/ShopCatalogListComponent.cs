using Hollin.Screens;
using Orrery.Meta;
using R3;

namespace Orrery.UI;

/// <summary>All offers. They are drawn anew when limits or rates have changed or something was bought.</summary>
public sealed class ShopCatalogListComponent() : ListPart<ShopCatalogItemComponent>(static () => new ShopCatalogItemComponent()), IEachFrameLate
{
    bool isDirty;

    /// <summary>Nothing is on offer.</summary>
    public Action<bool>? EmptyChanged { get; set; }

    public void RefreshItems() => isDirty = true;

    public void OnLateFrame(float seconds)
    {
        if (!isDirty)
            return;
        isDirty = false;
        var offers = FilterPbpItems(Metagame.shop.GetAvailableShopItems(), Metagame.quests.battlePass.GetCurrentSeason());
        SetItems(offers, (card, offer) => card.SetData(offer, RefreshItems));
        EmptyChanged?.Invoke(offers.Count == 0);
    }

    protected override void OnShowBegin()
    {
        OwnWhileShown(Metagame.shop.shopAvailability.Subscribe(_ => RefreshItems()));
        OwnWhileShown(Metagame.tokenChangeRate.cmRate.Subscribe(_ => RefreshItems()));
        OnLateFrame(0);
    }

    /// <summary>Premium passes come last: only the current one, only while the player lacks it, and only for essence.</summary>
    public static List<ShopItem> FilterPbpItems(IReadOnlyList<ShopItem> items, BattlePassSeason? currentSeason)
    {
        var offers = items.Where(static item => item.reward?.isPremiumBattlePass != true).ToList();
        if (currentSeason is not { premium: false } || !QuestsConfig.instance.TryGetBattlePassSeasonConfig(currentSeason.id, out var look))
            return offers;
        foreach (string sku in look.GetPremiumShopItemSkusForTour(currentSeason.tour))
            offers.AddRange(items.Where(item => item.sku == sku && item.reward?.isPremiumBattlePass == true && Array.Exists(item.priceTypes, static price => price.price.PriceType == Cindermoor.Interop.PriceType.Essence)));
        return offers;
    }
}
