using Cindermoor.Interop;
using Hollin;
using Hollin.Screens;
using Orrery.Meta;

namespace Orrery.UI;

/// <summary>Days joined by a rope, which is lit up to the current day.</summary>
sealed class DailyChallengeStreakComponent : Part
{
    static readonly Look rope = new(
        static (p, area) =>
        {
            var ring = new Rect(
                area.x + 8,
                area.yMax - DailyChallengePointComponent.printsHeight,
                area.width - 16,
                DailyChallengePointComponent.printsHeight - 12
            );
            float corner = ring.height / 2;
            p.Outline(ring.Offset(new float2(2, 7)), Color.Hex("3A2A22").WithAlpha(0.3f), 9, corner);
            p.Outline(ring, Theme.Ink.WithAlpha(0.85f), 13, corner);
            p.Outline(ring, Color.Hex("EAD3A2"), 8, corner);
        },
        12
    );

    readonly ListPart<DailyChallengePointComponent> points = new(static () => new DailyChallengePointComponent()) { Arrangement = Arrangement.Row };
    readonly ProgressBar streakProgress = new()
    {
        Color = Theme.Amber,
        Height = 12,
        Width = Length.Fill,
        Margin = new Edges(100, 0, 100, 22),
        Anchor = Place.Bottom,
    };

    public DailyChallengeStreakComponent()
    {
        Background = rope;
        Children = [points, streakProgress];
    }

    public IReadOnlyList<DailyChallengePointComponent> Points => points.Items;

    public void SetData(
        MarathonSeason season,
        List<MarathonDay> days,
        MarathonDay last,
        Action<IReadOnlyList<RewardProto>> onRewardsReceived,
        ICollectionLocker collectionLocker
    )
    {
        points.SetItems(days, (item, day) => item.SetData(season, day, day == last, onRewardsReceived, collectionLocker));
        streakProgress.IsShown = days.Count > 1;
        streakProgress.Value = ShareOf(season.score, days);
    }

    public static float ShareOf(int score, List<MarathonDay> days)
    {
        if (score >= days[^1].dayNumber)
            return 1;
        int walked = days.Count(day => day.dayNumber <= score);
        return days[0].dayNumber >= score || walked < 2 ? 0 : (walked - 1) / (float)(days.Count - 1);
    }
}
