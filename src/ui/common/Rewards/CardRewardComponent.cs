using Hollin.Screens;
using Orrery.Meta;
using Card = Orrery.Meta.Card;

namespace Orrery.UI;

/// <summary>A card in the light of its rarity.</summary>
public sealed class CardRewardComponent : RewardComponentBase
{
    CardComponent unitCard = null!;

    protected override void OnBuild()
    {
        float width = 300 * Zoom;
        Padding = 30 * Zoom;
        var sign = new UpgradeSign();
        Add(
            unitCard = new CardComponent(width)
            {
                view = CardComponent.View.Mana | CardComponent.View.Level | CardComponent.View.Counter | CardComponent.View.NftEffect,
                states = CardMarks.Collectible,
                Modules = [new CardUpgradeIndicatorModule(sign)],
            }
        );
        unitCard.Add(sign);
        // Presses go to the screen.
        unitCard.TakesPointer = false;
    }

    public override void SetData(in RewardScreen.RewardData rewardData, bool isDefaultReward)
    {
        if (rewardData.reward.CardReward?.Card is not { } data)
            return;
        if (isDefaultReward)
            unitCard.SetData(Card.CreateFakeHiddenCard(data.Tier, data.Type));
        else
            unitCard.SetData(Metagame.inventory.GetCard(data.Id) ?? Card.CreatePendingCard(data));
        unitCard.SetOutline(true, Theme.Rarity[(int)data.Rarity]);
    }
}
