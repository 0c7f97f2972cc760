using Hollin;
using Hollin.Modelling;
using Hollin.Screens;
using Orrery.App;
using Orrery.Meta;

namespace Orrery.UI;

/// <summary>A kind of reward and its amount. Packs can be pressed for details.</summary>
sealed class LeaderboardRewardItemComponent : Button
{
    readonly Icon icon = new("", 30);
    readonly Image? picture;
    readonly Label textAmount = new(style: Theme.Value);

    /// <param name="pictureSize">0 for a small icon.</param>
    public LeaderboardRewardItemComponent(float pictureSize = 0)
    {
        Style = null;
        Padding = new Edges(8, 6);
        MinHeight = 0;
        Radius = 10;
        IsSelectable = false;
        if (pictureSize > 0)
            Add(new Column { Align = Place.Center, Children = [picture = new Image { Width = pictureSize, Height = pictureSize }, textAmount] });
        else
            Add(new Row { Gap = 8, Children = [icon, textAmount] });
    }

    public void Redraw(Reward reward, int amount)
    {
        // For packs, the reward has the amount.
        int count = amount > 0 ? amount : reward.amount;
        textAmount.Text = NumberFormatter.FormatKMB(count);
        textAmount.IsShown = count > 0;
        Tip = RewardPreview.NameOf(reward);
        Pressed = null;
        var config = RewardsConfig.instance;
        if ((reward.isPack && config.GetPackRewardDescription(reward.id, out var pack)) || config.GetNonNFTPackRewardDescription(reward.id, out pack))
        {
            Show(pack.icon, pack.color, pack.popUp);
            if (!ServerConfigs.IsOnReview())
                Pressed = () => PackContentScreen.Show(pack);
        }
        else if (config.GetLeaderboardRewardDescription(reward.type, reward.isUnit, out var look))
            Show(look.icon, look.color, look.tessform);
        else
            Show(reward.GetDescription().icon, reward.GetDescription().color, reward.GetDescription().tessform);
        IsInteractable = Pressed != null;
    }

    void Show(string? name, Color color, AssetRef<ModelAsset> model)
    {
        (icon.Name, icon.Color) = (name ?? "", color);
        if (picture != null && model.path is { Length: > 0 } path)
            picture.Load(CardPictures.Load(path, color));
    }
}

/// <summary>A pack's picture and content.</summary>
public sealed class PackContentScreen : PopupWindow
{
    readonly Image rewardContent = new() { Width = 420, Height = 420 };
    readonly Label description = new() { Align = Place.Top, IsBalanced = true };
    readonly ParcelContent parcel = new();
    RewardsConfig.PackRewardDescription pack;

    public PackContentScreen()
        : base(1000) => content.Children = [rewardContent, description, parcel];

    public static void Show(RewardsConfig.PackRewardDescription pack) => ScreenStack.current.Show<PackContentScreen>(screen => screen.OnParametersPass(pack));

    public void OnParametersPass(RewardsConfig.PackRewardDescription newPack) => pack = newPack;

    protected override void OnShowBegin()
    {
        background.SetTitle(pack.name, "");
        description.Text = pack.description;
        parcel.SetInfo(Metagame.rewards.GetReward(pack.id));
        if (!pack.popUp.isEmpty)
            rewardContent.Load(CardPictures.Load(pack.popUp.path!, pack.color, isLarge: true));
    }
}
