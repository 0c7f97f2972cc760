using Hollin.Screens;
using Orrery.Meta;
using R3;

namespace Orrery.UI;

/// <summary>The time until the tour ends, and the tokens it pays.</summary>
sealed class ScreenHeaderLeaderboard : Part
{
    readonly ClockComponent timerBlock = new() { IsHiddenByDefault = true };

    public ScreenHeaderLeaderboard() => Add(new Row { Gap = 24, Children = [timerBlock, new CMTokenRewardTotalComponent()] });

    protected override void OnShowBegin() =>
        OwnWhileShown(
            Metagame.leaderboards.timeTillTheSeasonEnds.Subscribe(end =>
            {
                timerBlock.IsShown = end != null;
                if (end != null)
                    timerBlock.Run(end.triggerTime);
            })
        );
}
