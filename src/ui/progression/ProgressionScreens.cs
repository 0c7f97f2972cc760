using Hollin.Screens;

namespace Orrery.UI;

/// <summary>The screens on which a player sees how far he has come. Links may open those that need nothing else.</summary>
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
