using Cindermoor.Interop;
using Hollin;
using Hollin.Screens;
using Orrery.App;
using Orrery.Meta;

namespace Orrery.UI;

/// <summary>Previews a reward: its picture, and its amount or, if it can't be counted, its name.</summary>
public sealed class RewardPreview : Part
{
    readonly RewardViewContainerComponent rewardView;
    readonly Label text;
    (Reward?, Reward.Configs?)? shown;

    public RewardPreview(float size = 120, TextStyle? style = null)
    {
        Arrangement = Arrangement.Column;
        Align = Place.Top;
        Gap = 4;
        Width = Length.Fill;
        Children =
        [
            new Part
            {
                Width = size,
                Height = size,
                Children = [rewardView = new RewardViewContainerComponent(size * 1.12f) { Anchor = Place.Center }],
            },
            text = new Label(style: style ?? Theme.Value)
            {
                MaxLines = 2,
                SmallestScale = 0.7f,
                Align = Place.Top,
                IsBalanced = true,
            },
        ];
    }

    /// <summary>The colour of the reward's kind.</summary>
    public Color Color { get; private set; } = Theme.Bone;

    /// <param name="configs">Its content in the relevant league.</param>
    public void SetData(Reward? reward, Reward.Configs? configs)
    {
        text.Text = QuantityOf(reward, configs) is { } amount ? amount : NameOf(reward);
        if (shown == (reward, configs))
            return;
        shown = (reward, configs);
        var look = reward?.GetDescription() ?? default;
        Color = look.color;
        rewardView.SetInfo(look, reward?.type ?? RewardType.None, configs);
    }

    protected override void OnReturnToPool() => shown = null;

    /// <summary>Such as 20-30, or 20 if it's fixed; null if it can't be counted.</summary>
    /// <param name="count">How often the reward is given.</param>
    public static string? QuantityOf(Reward? reward, Reward.Configs? configs, int count = 1)
    {
        if (reward == null || configs == null)
            return null;
        if (reward.isToken || reward.isTokens)
            return configs.tokens is { } tokens ? (TokenHelper.ToEther(tokens.Amount) * count).ToString() : null;
        int min,
            max;
        if (reward.isShards || reward.isSpecialShards)
            configs.GetShardsMinMax(out min, out max);
        else if (reward.isCurrency)
            configs.GetCurrenciesMinMax(out min, out max, CurrencyType.Gold);
        else if (reward.isVeskShards)
            configs.GetVeskShardsMinMax(out min, out max);
        else
            return null;
        return Range(min * count, max * count);
    }

    public static string Range(int min, int max) =>
        min == max ? StringFormatUtils.Number(min) : $"{StringFormatUtils.Number(min)}-{StringFormatUtils.Number(max)}";

    /// <summary>Adds what isn't shown: the name of a counted reward, or a parcel's content.</summary>
    public static Caption TipOf(Reward? reward, Reward.Configs? configs) =>
        reward is { isPack: true } ? ParcelContent.InWords(reward, configs)
        : QuantityOf(reward, configs) != null ? NameOf(reward)
        : default(Caption);

    public static TextRef? NameOf(Reward? reward) => reward?.GetDescription().name;
}
