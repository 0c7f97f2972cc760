using Hollin.Screens;

namespace Orrery.UI;

/// <summary>What one league brings: new fighters, richer rewards, better chances.</summary>
public sealed class LeagueInfoScreen : PopupWindow
{
    readonly LeagueInfoComponent leagueInfo = new();
    int league = 1;

    public LeagueInfoScreen()
        : base(1340) => content.Add(leagueInfo);

    public static void Show(int league) => ScreenStack.current.Show<LeagueInfoScreen>(screen => screen.OnParametersPass(league));

    public void OnParametersPass(int newLeague) => league = newLeague;

    protected override void OnShowBegin()
    {
        background.SetTitle(new Hollin.TextRef($"League.{league}"), "");
        leagueInfo.SetInfo(league);
    }
}
