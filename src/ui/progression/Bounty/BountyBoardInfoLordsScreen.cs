using Hollin;
using Hollin.Screens;
using Orrery.App;

namespace Orrery.UI;

/// <summary>Why some tasks want a lord, and where lords are found: on a page outside of the game if there is one, else in the castle.</summary>
public sealed class BountyBoardInfoLordsScreen : InfoScreen
{
    public BountyBoardInfoLordsScreen()
        : base(Texts.InfoBountyLords, ("Crown", Texts.InfoBountyLordsText.With(ServerConfigs.GetBountyBoardMinLordStakingDays())))
    {
        string page = ServerConfigs.GetLordsLink() ?? "";
        if (page.Length > 0)
            content.Add(new Button(Texts.InfoBountyLordsOpen, "OpenInNew") { Pressed = () => GoToOnline(page) });
        else if (ServerConfigs.IsCastlesEnabled())
            content.Add(new Button(Texts.InfoBountyLordsCastle, "Castle") { Pressed = GoToCastle });
    }

    void GoToOnline(string page)
    {
        Hide();
        if (!Engine.current.OpenAddress(page))
            PopupHintScreen.Show(Texts.CommonNoAddress);
    }

    void GoToCastle()
    {
        Hide();
        ScreenStack.current.Show<CastleScreen>();
    }
}
