using Hollin.Screens;

namespace Orrery.UI;

/// <summary>The news, one page each.</summary>
public sealed class AnnouncementsScreen : Screen
{
    public AnnouncementsScreen()
    {
        CoversAll = true;
        Children =
        [
            new BackdropView(),
            new AnnouncementsComponent(),
            new Button(icon: "CloseThick")
            {
                Anchor = Place.TopRight,
                Margin = Theme.Margin,
                Pressed = () => Hide(),
            },
        ];
    }

    protected override bool OnBack()
    {
        Hide();
        return true;
    }
}
