using Hollin.Screens;
using Orrery.Meta;

namespace Orrery.UI;

/// <summary>The Lamp Road: rewards and leagues by the player's trophies.</summary>
public sealed class TrophyRoadScreen : Screen
{
    public TrophyRoadScreen()
    {
        CoversAll = true;
        Children =
        [
            new TrophyRoadComponent(),
            new ScreenHeader(
                new HeaderConfig
                {
                    showTitle = true,
                    titleText = Texts.RoadTitle,
                    showTrophies = true,
                    showEssence = true,
                }
            )
            {
                Margin = Theme.Margin,
            },
        ];
    }

    protected override Task OnLoad(CancellationToken ended) => RewardPictures.Load(Metagame.quests.trophyRoad.rewards.Select(static point => point.reward));

    protected override void OnShowBegin()
    {
        if (LeaguePromotionScreen.HasLeaguePromotion())
            LeaguePromotionScreen.ShowScreen();
    }
}
