using Hollin;
using Hollin.Screens;
using Orrery.Meta;

namespace Orrery.UI;

/// <summary>Shows training progress: a dark sector covers what is left.</summary>
public sealed class CardCooldownModule : CardModule
{
    /// <param name="progress">From 0 to 1, the normal state.</param>
    public void SetProgress(float progress)
    {
        var face = cardComponent.Face;
        face.Condition = progress < 1 ? CardCondition.CoolingDown : CardCondition.Normal;
        face.Cooling = 1 - progress;
    }
}

/// <summary>A card whose training is over shows its next level already.</summary>
public sealed class CardTrainingLevelModule : CardModule
{
    public Color colorFinished { get; init; } = Theme.Mint;

    protected internal override void OnSetData()
    {
        if (cardComponent.card is not { } card)
            return;
        bool isFinished = card.data.IsTraining && Metagame.castles.IsUnitFinishedTrain(card.data);
        cardComponent.Face.LevelColor = isFinished ? colorFinished : null;
        if (isFinished)
            cardComponent.Face.Level = card.data.Level + 1;
    }
}

/// <summary>Shows a part while the player can pay for the card's next level.</summary>
public sealed class CardUpgradeIndicatorModule(Part upgradeIndication) : CardModule
{
    protected internal override void OnSetData() => upgradeIndication.IsShown = cardComponent.card is { isUpgradable: true };
}
