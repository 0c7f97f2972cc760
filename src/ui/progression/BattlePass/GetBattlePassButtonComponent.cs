using Hollin.Screens;
using Orrery.Meta;

namespace Orrery.UI;

/// <summary>Sells the season's premium pass, while the shop has it and the player doesn't.</summary>
sealed class GetBattlePassButtonComponent : Button
{
    List<ShopItem> pbpShopItems = [];
    BattlePassSeason? season;

    public GetBattlePassButtonComponent()
        : base(Texts.PassActivate, "StarShooting")
    {
        Style = ButtonStyle.Main;
        Pressed = Buy;
    }

    public void SetInfo(BattlePassSeason shown)
    {
        season = shown;
        bool isOnSale = shown is { isCurrentSeason: true, premium: false } && shown.endDate > Session.current.GetServerTime();
        pbpShopItems = isOnSale ? PurchasePremiumBattlePassScreen.FindOffers(shown) : [];
        IsShown = pbpShopItems.Count > 0;
    }

    public void Buy() => PurchasePremiumBattlePassScreen.Show(pbpShopItems, season!.premiumRewards);
}
