using Hollin.Screens;

namespace Orrery.UI;

/// <summary>Registers card screens that others open by name.</summary>
public static class CollectionScreens
{
    public static void Register(ScreenStack stack) => stack.Register<DeckScreen>(isLinkable: true);
}
