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
    /// <summary>To be put into the header.</summary>
    public ClockComponent Timer { get; } = new() { Margin = new Edges(20, 0) };

    /// <summary>Hides the time when there is no date.</summary>
    public void SetTime(DateTime? end)
    {
        Timer.IsShown = end != null;
        if (end != null)
            Timer.Run(end.Value);
    }
}
