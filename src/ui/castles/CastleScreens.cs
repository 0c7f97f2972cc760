using Hollin.Screens;

namespace Orrery.UI;

/// <summary>The castle's screens that others open by name.</summary>
public static class CastleScreens
{
    public static void Register(ScreenStack stack)
    {
        stack.Register<TavernScreen>();
        stack.Register<RecruitmentScreen>();
    }
}
