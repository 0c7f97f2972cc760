using Cindermoor.Interop;
using Hollin.Screens;
using Orrery.Meta;
using R3;
using Card = Orrery.Meta.Card;

namespace Orrery.UI;

/// <summary>Wiggles a card, and shows parts on it, while a tutorial points at it.</summary>
public abstract class CardTutorialModule : CardModule
{
    // One tag per module, so that none can stop another's wiggling.
    readonly object wiggleTag = new();
    IDisposable? subscription;

    /// <summary>A tag of <see cref="TutorialState"/>.</summary>
    public string tutorialStateTag { get; init; } = "";

    public bool shouldToWiggle { get; init; } = true;
    public Part[] componentsToShow { get; init; } = [];

    protected abstract bool ShouldBeActivated(Card card);

    protected bool isWanted => Metagame.tutorialState.HasState(tutorialStateTag);

    protected internal sealed override void OnSetData() => SetActivated(cardComponent.card is { } card && ShouldBeActivated(card));

    public void SetActivated(bool activated)
    {
        if (shouldToWiggle)
            cardComponent.SetWiggle(activated, wiggleTag);
        foreach (var component in componentsToShow)
            component.IsShown = activated;
    }

    protected override void OnShowBegin() => subscription = Metagame.tutorialState.notify.Subscribe(_ => OnSetData());

    protected override void OnHideBegin()
    {
        subscription?.Dispose();
        subscription = null;
    }
}

/// <summary>Until the player has completed the deck tutorial.</summary>
public sealed class CardTutorialDeckFirstStart : CardTutorialModule
{
    protected override bool ShouldBeActivated(Card card) => !Metagame.profile.GetTutorialFlagsState(Profile.TutorialFlag.DeckCompleted);
}

/// <summary>For cards in the deck.</summary>
public sealed class CardTutorialDeckWiggle : CardTutorialModule
{
    protected override bool ShouldBeActivated(Card card) =>
        isWanted && card.data.Id.Length > 0 && Metagame.inventory.deck.Value?.HasCardId(card.data.Id) == true;
}

/// <summary>For cards that could join the deck.</summary>
public sealed class CardTutorialEquip : CardTutorialModule
{
    protected override bool ShouldBeActivated(Card card) =>
        isWanted && card.unitConfig is { Rarity: not Rarity.Basic } && Metagame.inventory.deck.Value?.HasCardId(card.data.Id) != true;
}

/// <summary>If the player can pay for the next level.</summary>
public sealed class CardTutorialUpgrade : CardTutorialModule
{
    protected override bool ShouldBeActivated(Card card) => isWanted && card.isUpgradable;
}
