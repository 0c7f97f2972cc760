using Hollin.Screens;
using Orrery.UI;

namespace Orrery.Benchmarks;

static class ScreenPresses
{
    /// <summary>Puts away what opens over the main screen by itself: news, a new league and a lord.</summary>
    public static void HideNews(this ScreenStack screens)
    {
        if (screens.Focused is AnnouncementsScreen or LeaguePromotionScreen or LordArrivalScreen && screens.Focused.State == PartState.Shown)
            screens.Focused.Hide();
    }

    /// <summary>Presses the button of the screen that says this, once both are there.</summary>
    /// <param name="until">Runs frames until something is so; false when it has not become so in time.</param>
    public static bool Press<T>(this ScreenStack screens, string text, Func<Func<bool>, bool> until)
        where T : Screen
    {
        Button? button = null;
        bool isThere = until(() =>
            screens.Focused is T { State: PartState.Shown } screen
            && (button = screen.Find<Button>(candidate => candidate.IsUsable && candidate.Text.ToString() == text)) != null
        );
        button?.Press();
        return isThere;
    }
}
