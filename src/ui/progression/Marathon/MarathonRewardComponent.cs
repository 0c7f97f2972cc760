using Cindermoor.Interop;
using Hollin;
using Hollin.Screens;
using Orrery.Meta;

namespace Orrery.UI;

/// <summary>A day's reward below its number.</summary>
sealed class MarathonRewardComponent : Part
{
    readonly Label dayNumber;
    readonly RewardComponent cell;

    public MarathonRewardComponent(float width, float height)
    {
        (Arrangement, Align, Gap) = (Arrangement.Column, Place.Top, 22);
        Children =
        [
            new Part
            {
                Background = Theme.Pill,
                Padding = new Edges(16, 6),
                Children = [dayNumber = new Label(style: Theme.Value with { Size = 23, Color = Theme.Amber })],
            },
            cell = new RewardComponent(width, height),
        ];
    }

    public void SetData(MarathonSeason season, MarathonDay day, Action<IReadOnlyList<RewardProto>> onRewardsReceived, ICollectionLocker collectionLocker)
    {
        dayNumber.Text = Texts.MarathonDay.With(day.dayNumber);
        int point = day.reward.questPointId;
        var state = season.GetQuestPointData(point) switch
        {
            { Taken: false } => RewardState.Ready,
            { } => RewardState.Collected,
            _ => RewardState.Ahead,
        };
        var reward = day.reward.reward;
        cell.SetInfo(
            reward,
            reward?.GetConfigsCurrentLeague(),
            state,
            () => Claim.Collect(cell, reward?.type ?? RewardType.None, collectionLocker, () => season.ClaimReward(point), onRewardsReceived).Forget()
        );
    }
}
