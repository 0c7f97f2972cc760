using Hollin.Screens;
using Orrery.Meta;

namespace Orrery.UI;

/// <summary>The marathon's time left, and its help.</summary>
sealed class DailyChallengeInfoComponent : Part
{
    readonly ClockComponent challengeTimer = new();

    public DailyChallengeInfoComponent()
    {
        (Arrangement, Gap, Align) = (Arrangement.Row, 20, Place.Left);
        Children = [challengeTimer, new Button(icon: "Information") { Pressed = static () => ScreenStack.current.Show<MarathonInfoScreen>() }];
    }

    public void SetData(MarathonSeason season) => challengeTimer.Run(season.endDate);
}
