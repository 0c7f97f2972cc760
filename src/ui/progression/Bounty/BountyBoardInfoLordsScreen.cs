using Hollin;
using Hollin.Screens;
using Orrery.App;

namespace Orrery.UI;

/// <summary>Why some tasks want a lord, and where to find one.</summary>
public sealed class BountyBoardInfoLordsScreen : InfoScreen
{
    public BountyBoardInfoLordsScreen()
        : base(Texts.InfoBountyLords, ("Crown", Texts.InfoBountyLordsText.With(ServerConfigs.GetBountyBoardMinLordStakingDays()))) =>
        content.Add(new Button(Texts.InfoBountyLordsOpen, "OpenInNew") { Pressed = GoToOnline });

    void GoToOnline()
    {
        Hide();
        if (!Engine.current.OpenAddress(ServerConfigs.GetLordsLink() ?? ""))
            PopupHintScreen.Show(Texts.CommonNoAddress);
    }
}
