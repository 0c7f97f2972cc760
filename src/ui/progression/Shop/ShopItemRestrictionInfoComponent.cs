using Hollin.Screens;
using Orrery.App;
using Orrery.Meta;

namespace Orrery.UI;

/// <summary>How often an offer can still be bought, and when it's restocked.</summary>
public sealed class ShopItemRestrictionInfoComponent : Part
{
    readonly Label textAmount;
    readonly Countdown textTimer;

    public ShopItemRestrictionInfoComponent()
    {
        Arrangement = Arrangement.Row;
        Gap = 14;
        Align = Place.Left;
        Width = Length.Fill;
        Background = Theme.Well;
        Padding = new Edges(24, 16);
        IsHiddenByDefault = true;
        Children =
        [
            new Icon("Storefront", 32, Theme.Light),
            textAmount = new Label(style: Theme.Strong),
            new Space(),
            textTimer = new Countdown(Theme.Strong with { Color = Theme.Amber }),
        ];
    }

    public void SetInfo(ShopItem shopItem)
    {
        textTimer.Stop();
        IsShown = false;
        if (
            ServerConfigs.shop?.Limits.FirstOrDefault(row => row.Sku == shopItem.sku) is not { ItemLimit: > 0 } limit
            || !Metagame.shop.shopAvailability.Value.TryGetValue(shopItem.sku, out var availability)
        )
            return;
        IsShown = true;
        textAmount.Text = Texts.ShopLeft.With($"{availability.RemainingPurchases}/{limit.ItemLimit}");
        textTimer.IsShown = limit.Periodicity && availability.NextResetTime != null;
        if (textTimer.IsShown)
            textTimer.Run(availability.NextResetTime!.ToDateTime(), newSentence: Texts.ShopRestocked);
    }
}
