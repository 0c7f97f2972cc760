using Cindermoor.Interop;
using Orrery.Gameplay;
using Orrery.Meta;

namespace Orrery.UI;

/// <summary>Draws the pictures of a board's rewards before it opens: otherwise half of the cells would be empty.</summary>
static class RewardPictures
{
    public static async Task Load(IEnumerable<Reward?> rewards)
    {
        object holder = new();
        await RewardsConfig.instance.LoadAllRewardTessforms(holder);
        await Task.WhenAll(rewards.OfType<Reward>().Distinct().Select(PictureOf));
        RewardsConfig.instance.UnloadAllRewardTessforms(holder);
    }

    // As RewardViewContainerComponent shows them.
    static Task PictureOf(Reward reward)
    {
        var content = reward.GetConfigsCurrentLeague();
        if (reward.isSpecialUnit && content is { cards: [{ rarities: [var drop, ..] } card, ..] })
            return CardPictures.Load(UnitsFeature.ClampUnitType(card.typeId, drop.Rarity), 0);
        if (reward.isSpecialShards && content is { shards: [var shards, ..] })
            return CardPictures.Load(UnitsFeature.ClampUnitType(shards.TypeId, Rarity.Common), 0);
        var look = reward.GetDescription();
        return look.tessform.path is { Length: > 0 } model ? CardPictures.Load(model, look.color) : Task.CompletedTask;
    }
}
