using Hollin.Screens;

namespace Orrery.UI;

/// <summary>Covers everything with a spinner and blocks input until the caller closes it.</summary>
public sealed class BlockLoadingOverlayScreen : Screen
{
    public BlockLoadingOverlayScreen()
    {
        (Level, Background) = (ScreenLevel.Popup, Theme.Veil);
        Children = [new Spinner(90) { Anchor = Place.Center }];
    }

    protected override bool OnBack() => true;
}
