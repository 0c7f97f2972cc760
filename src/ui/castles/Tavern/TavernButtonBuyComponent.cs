using Cindermoor.Interop;
using Hollin.Screens;
using Orrery.Meta;

namespace Orrery.UI;

/// <summary>A button with the price. Grey if the player can't pay.</summary>
public sealed class TavernButtonBuyComponent : Button
{
    readonly bool isTag;
    readonly Icon imageCurrency;
    readonly Label textPrice;
    readonly DisableButtonModule disable;
    readonly Row content;

    /// <param name="isTag">Looks like a wooden tag, not like the main button.</param>
    public TavernButtonBuyComponent(bool isTag)
    {
        this.isTag = isTag;
        float size = isTag ? 28 : 44;
        Children =
        [
            content = new Row
            {
                Gap = 10,
                Children =
                [
                    imageCurrency = new Icon("", size * 1.1f),
                    textPrice = new Label(style: Theme.Value with { Size = size, Color = LookPaint.Letters }),
                ],
            },
        ];
        if (isTag)
        {
            Style = null;
            Background = LookPaint.Tag;
            MinHeight = 0;
            Padding = new Edges(20, 10);
        }
        else
            Style = ButtonStyle.Main;
        disable = AddModule(new DisableButtonModule { disableHint = Texts.TavernNoFunds });
    }

    public void SetData(TavernUnit tavernUnit)
    {
        SetState(false);
        var config = CurrencyConfig.instance;
        imageCurrency.Name = config.GetCurrencyIcon(tavernUnit.Price.PriceTypeCase) ?? "";
        int index = Array.FindIndex(config.currenciesParameters, entry => entry.priceTypeCase == tavernUnit.Price.PriceTypeCase);
        // On wood the currencies' own colours are too light.
        imageCurrency.Color = index < 0 ? LookPaint.Letters : Theme.Darker(config.currenciesParameters[index].color, 0.5f);
        textPrice.Text = CurrencyUtils.PriceFormatWithRate(tavernUnit.Price);
        bool hasFunds = Metagame.inventory.wallet.HasFunds(tavernUnit.Price);
        disable.SetDisableState(!hasFunds);
        Opacity = isTag && !hasFunds ? 0.65f : 1;
    }

    public void SetState(bool isPurchasing)
    {
        IsBusy = isPurchasing;
        content.Opacity = isPurchasing ? 0 : 1;
    }
}
