using Cindermoor.Interop;
using Hollin.Screens;
using Orrery.Meta;
using R3;
using Card = Orrery.Meta.Card;

namespace Orrery.UI;

/// <summary>Rocks a card, and shows marks on it, while a lesson wants the player to see it.</summary>
public abstract class CardTutorialModule : CardModule
{
    // Each module rocks in its own name, so that one cannot stop another's card.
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

/// <summary>Until the player has finished the lesson about the deck.</summary>
public sealed class CardTutorialDeckFirstStart : CardTutorialModule
{
    protected override bool ShouldBeActivated(Card card) => !Metagame.profile.GetTutorialFlagsState(Profile.TutorialFlag.DeckCompleted);
}

/// <summary>On the cards of the deck.</summary>
public sealed class CardTutorialDeckWiggle : CardTutorialModule
{
    protected override bool ShouldBeActivated(Card card) =>
        isWanted && card.data.Id.Length > 0 && Metagame.inventory.deck.Value?.HasCardId(card.data.Id) == true;
}

/// <summary>On cards that could come into the deck.</summary>
public sealed class CardTutorialEquip : CardTutorialModule
{
    protected override bool ShouldBeActivated(Card card) =>
        isWanted && card.unitConfig is { Rarity: not Rarity.Basic } && Metagame.inventory.deck.Value?.HasCardId(card.data.Id) != true;
}

/// <summary>On cards whose next level the player can pay for.</summary>
public sealed class CardTutorialUpgrade : CardTutorialModule
{
    protected override bool ShouldBeActivated(Card card) => isWanted && card.isReadyToGrow;
}
