using Hollin.Screens;
using Card = Orrery.Meta.Card;

namespace Orrery.UI;

/// <summary>A card's perks. A press explains one. Hidden if there are none.</summary>
public sealed class PerksComponent : Part
{
    readonly ListPart<PerkItemComponent> list;
    readonly Button buttonShowRerollScreen;
    Card? card;

    public PerksComponent()
    {
        Arrangement = Arrangement.Row;
        Width = Length.Fill;
        Gap = 20;
        Align = Place.Left;
        Children =
        [
            new Label(Texts.UnitPerks, Theme.Heading),
            list = new ListPart<PerkItemComponent>(static () => new PerkItemComponent()) { Arrangement = Arrangement.Row, Gap = 16 },
            new Space(),
            buttonShowRerollScreen = new Button(Texts.RerollTitle, "DiceMultiple")
            {
                Modules = [new DisableButtonModule { disableHint = Texts.RerollAway }],
                Pressed = () => PerkRerollConstructorScreen.Show(card!.data.Id),
            },
        ];
    }

    public void SetData(Card newCard, UnitScreen.ViewType viewType)
    {
        card = newCard;
        IsShown = card.data.Perks.Count > 0;
        buttonShowRerollScreen.IsShown = viewType is UnitScreen.ViewType.Default or UnitScreen.ViewType.UnlockedUnit;
        buttonShowRerollScreen.Module<DisableButtonModule>()!.SetDisableState(card.data is { IsTraining: true } or { IsInExpedition: true });
        list.SetItems(card.data.Perks, static (item, perk) => item.SetInfo(perk.PerkConfigId));
    }
}

public sealed class PerkItemComponent : Button
{
    readonly PerkFlagComponent perkFlagComponent;

    public PerkItemComponent()
    {
        Style = null;
        Padding = 2;
        MinHeight = 0;
        Radius = 10;
        Add(perkFlagComponent = new PerkFlagComponent(60));
        Pressed = () => ScreenStack.current.Show<PerkInfoScreen>(screen => screen.OnParametersPass(perkId));
    }

    public int perkId { get; private set; }

    public void SetInfo(int newPerkId) => perkFlagComponent.SetInfo(perkId = newPerkId);
}
