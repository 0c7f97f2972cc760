using Hollin.Screens;

namespace Orrery.UI;

/// <summary>Adds behaviour to a card. Modules are called in order whenever the card's data changes.</summary>
public abstract class CardModule : PartModule<CardComponent>
{
    public CardComponent cardComponent => Part;

    protected internal virtual void OnSetData() { }
}
