using Cindermoor.Interop;
using Hollin;
using Hollin.Screens;
using Orrery.Meta;

namespace Orrery.UI;

/// <summary>A day: its reward, and the player's footprints in the sand.</summary>
sealed class DailyChallengePointComponent : Part
{
    public const float printsHeight = 190;

    /// <summary>The last day's, which has the largest reward.</summary>
    public const float lastWidth = 340;

    // Lets eleven days fit into a 16:9 window. Otherwise the last reward would hide the one before it.
    const float width = 185;

    static readonly Look currentPointView = Prints(Color.Hex("8A4A10"), 1, isLit: true),
        currentCompletedPointView = Prints(Color.Hex("8A4A10"), 2, isLit: true);
    static readonly Look completedPointView = Prints(Color.Hex("5B3F33"), 2, isLit: false),
        disabledPointView = Prints(Color.Hex("8B6A50").WithAlpha(0.32f), 2, isLit: false);

    readonly Part point;
    readonly Label dayNumber;
    readonly MarathonRewardComponent reward;

    public DailyChallengePointComponent()
    {
        (Width, Height) = (width, 530);
        Children =
        [
            point = new Part
            {
                Anchor = Place.Bottom,
                Offset = new float2(0, -36),
                Width = 148,
                Height = 130,
            },
            dayNumber = new Label(style: Theme.Value with { Size = 26, Color = Color.Hex("3A2A22") })
            {
                Anchor = Place.Bottom,
                Offset = new float2(0, -printsHeight - 20),
            },
            reward = new MarathonRewardComponent(164, 232)
            {
                Anchor = Place.Bottom,
                Offset = new float2(0, -printsHeight - 14),
                IsLayer = true,
            },
        ];
    }

    /// <summary>Fades the reward and the day's number under the last reward.</summary>
    /// <param name="room">Distance to the last reward, relative to that between the last two days.</param>
    public void FadeUnderLastReward(float room) => reward.Opacity = dayNumber.Opacity = math.saturate(room);

    public void SetData(
        MarathonSeason season,
        MarathonDay day,
        bool isLast,
        Action<IReadOnlyList<RewardProto>> onRewardsReceived,
        ICollectionLocker collectionLocker
    )
    {
        bool hasReward = day.reward.reward != null && !isLast;
        Width = isLast ? lastWidth : width;
        (dayNumber.IsShown, reward.IsShown) = (!hasReward && !isLast, hasReward);
        dayNumber.Text = Texts.MarathonDay.With(day.dayNumber);
        if (hasReward)
            reward.SetData(season, day, onRewardsReceived, collectionLocker);
        int current = season.GetCurrentDayNumber();
        point.Background =
            day.dayNumber < current || current < 0 ? completedPointView
            : day.dayNumber > current ? disabledPointView
            : season.score >= current || (season.tasks.Count > 0 && season.tasks.All(static task => task.Completed)) ? currentCompletedPointView
            : currentPointView;
    }

    // Heel and sole of each foot, walking to the right.
    static Look Prints(Color wet, int feet, bool isLit) =>
        new(
            (p, area) =>
            {
                var at = area.center;
                if (isLit)
                    p.Fill(area.Inflate(50), Brush.Radial(at, 115, Color.Hex("FFF0B8"), Theme.Amber.WithAlpha(0.7f), Theme.Amber.WithAlpha(0)));
                for (int foot = 0; foot < feet; foot++)
                {
                    var (x, y) = (at.x - 50 + foot * 42, at.y + (foot == 0 ? 23 : -23));
                    var (heel, sole) = (new Rect(x - 18, y - 11, 26, 22), new Rect(x + 12, y - 15, 48, 30));
                    p.Fill(heel.Offset(new float2(0, 3)), Color.Hex("FFE3B8").WithAlpha(0.35f), 11);
                    p.Fill(sole.Offset(new float2(0, 3)), Color.Hex("FFE3B8").WithAlpha(0.35f), 15);
                    p.Fill(heel, wet, 11);
                    p.Fill(sole, wet, 15);
                }
            },
            60
        );
}
