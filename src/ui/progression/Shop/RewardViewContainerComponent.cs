using Cindermoor.Interop;
using Hollin.Screens;
using Orrery.Meta;

namespace Orrery.UI;

/// <summary>The picture of a reward, or of the fighter whose card or shards it brings.</summary>
public sealed class RewardViewContainerComponent : Part
{
    readonly float size;
    readonly Image picture;
    RewardTessformUnitComponent? unit;
    RewardTessformShardsComponent? shards;

    public RewardViewContainerComponent(float size)
    {
        this.size = size;
        Add(
            picture = new Image
            {
                Width = size,
                Height = size,
                Anchor = Place.Center,
            }
        );
    }

    /// <summary>The view that is shown.</summary>
    public Part? rewardView { get; private set; }

    public void SetInfo(in RewardsConfig.RewardDescription description, int rewardId)
    {
        var reward = Metagame.rewards.GetReward(rewardId);
        SetInfo(description, reward?.type ?? RewardType.None, reward?.GetConfigsCurrentLeague());
    }

    /// <param name="content">Determines the fighter; null shows the reward.</param>
    public void SetInfo(in RewardsConfig.RewardDescription description, RewardType type, Reward.Configs? content)
    {
        if (content != null && type == RewardType.ChestLeader4)
            ShowUnit(content);
        else if (content != null && type is >= RewardType.ChestLeader1 and <= RewardType.ChestLeader3)
            ShowShards(content);
        else
            ShowPicture(description);
        foreach (var view in Children)
            view.IsShown = view == rewardView;
    }

    void ShowUnit(Reward.Configs content)
    {
        if (unit == null)
            Add(unit = new RewardTessformUnitComponent(size * 0.72f) { Anchor = Place.Center });
        unit.SetData(content);
        rewardView = unit;
    }

    void ShowShards(Reward.Configs content)
    {
        if (shards == null)
            Add(shards = new RewardTessformShardsComponent(size) { Anchor = Place.Center });
        shards.SetDataShards(content);
        rewardView = shards;
    }

    void ShowPicture(in RewardsConfig.RewardDescription description)
    {
        rewardView = picture;
        if (description.tessform.path is { Length: > 0 } model)
            picture.Load(CardPictures.Load(model, description.color, isLarge: size > 330));
        else
            picture.Picture = null;
    }
}
