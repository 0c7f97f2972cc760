using Hollin.Screens;

namespace Orrery.UI;

/// <summary>Registers progress screens that others open by name. Those that need no parameters can be linked to.</summary>
public static class ProgressionScreens
{
    public static void Register(ScreenStack stack)
    {
        stack.Register<BattlePassScreen>(isLinkable: true);
        stack.Register<BattlePassSeasonsScreen>(isLinkable: true);
        stack.Register<TrophyRoadScreen>(isLinkable: true);
        stack.Register<TrophyPoolInfoScreen>();
        stack.Register<MarathonScreen>(isLinkable: true);
        stack.Register<NewbiesBoardScreen>(isLinkable: true);
        stack.Register<BountyBoardScreen>(isLinkable: true);
        stack.Register<LeaderboardScreen>(isLinkable: true);
        stack.Register<SeasonRewardsScreen>();
    }
}
