using Hollin.Screens;

namespace Orrery.UI;

/// <summary>Screens of castles and expeditions that others open by name.</summary>
public static class CastleScreens
{
    public static void Register(ScreenStack stack)
    {
        stack.Register<CastleScreen>(isLinkable: true);
        stack.Register<ExpeditionChoiceScreen>(isLinkable: true);
    }
}
