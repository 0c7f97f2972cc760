using Cindermoor.Interop;
using Hollin.Screens;
using Kind = Cindermoor.Interop.RewardProto.RewardTypeOneofCase;

namespace Orrery.UI;

/// <summary>Shows a reward of any kind.</summary>
public sealed class RewardContainerComponent : Part
{
    readonly Dictionary<Type, RewardComponentBase> views = [];
    readonly float zoom;

    public RewardContainerComponent()
        : this(1) { }

    /// <param name="zoom">1 in a list, larger for a single reward.</param>
    public RewardContainerComponent(float zoom) => (this.zoom, IsLayer) = (zoom, true);

    /// <summary>The current view; null for an empty reward.</summary>
    public RewardComponentBase? View { get; private set; }

    /// <param name="isDefaultReward">A possible reward, not a received one.</param>
    public void SetData(RewardProto reward, bool isDefaultReward) => SetData(new RewardScreen.RewardData(reward), isDefaultReward);

    /// <inheritdoc cref="SetData(RewardProto, bool)"/>
    public void SetData(RewardScreen.RewardData rewardData, bool isDefaultReward)
    {
        var reward = rewardData.reward;
        View = reward.RewardTypeCase switch
        {
            Kind.CurrencyReward when reward.CurrencyReward.Type == CurrencyType.VeskShard => Find<VeskShardRewardComponent>(),
            Kind.CurrencyReward => Find<CurrencyRewardComponent>(),
            Kind.CardFragmentReward => Find<ShardRewardComponent>(),
            Kind.CardReward => Find<CardRewardComponent>(),
            Kind.TokenReward => Find<TokenRewardComponent>(),
            Kind.PbpReward => Find<PremiumBpRewardComponent>(),
            Kind.SkinReward => Find<SkinRewardComponent>(),
            Kind.PackReward => Find<PackRewardComponent>(),
            Kind.IngredientReward => Find<IngredientRewardComponent>(),
            Kind.ElixirReward => Find<ElixirRewardComponent>(),
            _ => null,
        };
        View?.SetData(rewardData, isDefaultReward);
        foreach (var view in views.Values)
            view.IsShown = view == View;
    }

    RewardComponentBase Find<T>()
        where T : RewardComponentBase, new()
    {
        if (!views.TryGetValue(typeof(T), out var view))
        {
            views[typeof(T)] = view = new T();
            view.Build(zoom);
            Add(view);
        }
        return view;
    }
}
