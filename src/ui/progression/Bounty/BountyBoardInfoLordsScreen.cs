using Hollin;
using Hollin.Screens;
using Orrery.App;

namespace Orrery.UI;

/// <summary>Explains why some tasks need a lord, and links to lords: on a web page if there is one, else in the castle.</summary>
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
