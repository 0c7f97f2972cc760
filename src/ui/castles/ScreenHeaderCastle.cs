using Hollin.Screens;
using Orrery.Meta;

namespace Orrery.UI;

/// <summary>A header that also says to which castle the screen belongs.</summary>
public class ScreenHeaderCastle : PartModule<ScreenHeader>
{
    protected override void OnShowBegin()
    {
        var castle = CastleTypeAssetsConfig.instance.Find(Metagame.castles.MaxCastleType);
        Part.ShowHideIcon(true, castle.icon);
        Part.ShowHideSecondTitle(true, castle.name);
    }
}

/// <summary>And when there are new offers.</summary>
public sealed class ScreenHeaderCastleTavern : ScreenHeaderCastle
{
    readonly Countdown timerComponent = new(Theme.Value with { Size = 23, Color = Theme.Amber });

    /// <summary>Nothing without a date.</summary>
    public void SetTime(DateTime? end)
    {
        timerComponent.IsShown = end != null;
        if (end != null)
            timerComponent.Run(end.Value);
    }

    /// <summary>To be put into the header.</summary>
    public Part Timer => field ??= new Row { Gap = 8, Margin = new Edges(20, 0), Children = [new Icon("TimerSandEmpty", 26, Theme.Amber), timerComponent] };
}
