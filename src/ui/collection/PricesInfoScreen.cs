using Hollin;
using Hollin.Screens;
using Orrery.Meta;
using R3;

namespace Orrery.UI;

/// <summary>What can be done with a unit and its price in each rarity. Follows the exchange rate.</summary>
public abstract class PricesInfoScreen(TextRef title, float width) : PopupWindow(width), IEachFrameLate
{
    bool isDirty;

    /// <summary>Modulo 1000 it is the unit.</summary>
    public int unitBaseType { get; set; }

    protected override void OnShowBegin()
    {
        background.SetTitle(title, "");
        OwnWhileShown(Metagame.tokenChangeRate.cmRate.Subscribe(_ => isDirty = true));
        isDirty = true;
        OnLateFrame(0);
    }

    public void OnLateFrame(float seconds)
    {
        if (!isDirty)
            return;
        isDirty = false;
        Redraw();
    }

    protected abstract void Redraw();
}
