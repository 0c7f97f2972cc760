using Hollin.Screens;

namespace Orrery.UI;

/// <summary>The shop's screens that others open by name.</summary>
public static class ShopScreens
{
    public static void Register(ScreenStack stack)
    {
        stack.Register<ShopCatalogScreen>(isLinkable: true);
        stack.Register<WithdrawScreen>(isLinkable: true);
    }
}
