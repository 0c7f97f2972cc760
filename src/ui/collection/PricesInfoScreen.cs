using Hollin;
using Hollin.Screens;
using Orrery.Meta;

namespace Orrery.UI;

/// <summary>What can be done with a unit and its price in each rarity. Follows the exchange rate.</summary>
public abstract class PricesInfoScreen : PopupWindow
{
    readonly TextRef title;
    readonly RedrawModule redraw;

    protected PricesInfoScreen(TextRef title, float width)
        : base(width)
    {
        this.title = title;
        redraw = AddModule(new RedrawModule(Redraw));
    }

    /// <summary>Modulo 1000 it is the unit.</summary>
    public int unitBaseType { get; set; }

    protected override void OnShowBegin()
    {
        background.SetTitle(title, "");
        redraw.Follow(Metagame.tokenChangeRate.cmRate);
    }

    protected abstract void Redraw();
}
