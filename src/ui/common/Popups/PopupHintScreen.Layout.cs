using Hollin;
using Hollin.Screens;

namespace Orrery.UI;

partial class PopupHintScreen
{
    readonly PopupHintComponent hint;

    public PopupHintScreen()
    {
        Level = ScreenLevel.Hint;
        TakesFocus = false;
        AllowsSeveral = true;
        LetsPointerThrough = true;
        Transition = Theme.PanelTransition;
        Children = [hint = new PopupHintComponent { Anchor = new float2(0.5f, 0.8f), Pivot = Place.Center }];
    }
}
