using Cindermoor.Interop;
using Hollin.Screens;
using Loam.ECS;

namespace Orrery.UI;

// The end of the match: whichever news comes first opens the result.
partial class HUDScreen
{
    void OnGameEnds(in Entity winner)
    {
        if (finishMatchScreenShown)
            return;
        var first = winner;
        Finish(screen => screen.OnParametersPass(first));
    }

    void OnGameFinishResponse(BattleFinishMatchResponse? response)
    {
        if (response != null && !finishMatchScreenShown)
            Finish(screen => screen.OnParametersPass(response));
    }

    void Finish(Action<FinishMatchScreen> setUp)
    {
        finishMatchScreenShown = true;
        mainBaseDamage.OnGameFinished();
        buildingMenu.Hide();
        hand.Hide();
        // The clock and the battle's music with it.
        ScreenStack.current.Hide<OverlayScreen>();
        ScreenStack.current.Show(setUp);
    }
}
