using Hollin.Screens;

namespace Orrery.UI;

/// <summary>A wheel over everything: nothing can be pressed until whoever opened it closes it.</summary>
public sealed class BlockLoadingOverlayScreen : Screen
{
    public BlockLoadingOverlayScreen()
    {
        (Level, Background) = (ScreenLevel.Popup, Theme.Veil);
        Children = [new Spinner(90) { Anchor = Place.Center }];
    }

    protected override bool OnBack() => true;
}
