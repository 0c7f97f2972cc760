using Hollin.Screens;

namespace Orrery.UI;

/// <summary>A behaviour of one card. Give it to the card's Modules; it hears of each change of the card's data, in their order.</summary>
public abstract class CardModule : PartModule<CardComponent>
{
    public CardComponent cardComponent => Part;

    protected internal virtual void OnSetData() { }
}
