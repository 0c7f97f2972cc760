using Hollin.Screens;
using Cindermoor.Interop;
using Unit = Orrery.Common.Unit;

namespace Orrery.UI;

/// <summary>The card that comes out, and the other rarities that the player could make.</summary>
public sealed class AvailableRaritiesComponent : Part
{
    readonly CardComponent chosenRarityCard;
    readonly AvailablePerksComponent availablePerks;
    readonly ListPart<Button> availableRaritiesList;

    public AvailableRaritiesComponent()
    {
        (Arrangement, Width, Background, Padding, Gap, Align) = (Arrangement.Column, 420, Theme.Panel, new Edges(26, 24), 18, Place.Top);
        Children =
        [
            new Label(Texts.RankUpYouGet, Theme.Heading), chosenRarityCard = new CardComponent(250) { view = CardComponent.View.Mana | CardComponent.View.Level | CardComponent.View.Counter, Margin = new Edges(0, 6) },
            availablePerks = new AvailablePerksComponent(), availableRaritiesList = new ListPart<Button>(MakeChip) { Arrangement = Arrangement.Flow, Gap = 12, Width = Length.Fill, Align = Place.Center },
        ];
    }

    /// <param name="targetLevel">What the new card will have.</param>
    public void SetState(RankUpConstructorState state, int targetLevel)
    {
        var rarity = state.targetRarity.Value;
        chosenRarityCard.SetData(new Unit { type = state.TargetUnitType(rarity), upgradeLevel = Math.Max(1, targetLevel) });
        chosenRarityCard.SetOutline(true, Theme.Rarity[(int)rarity]);
        chosenRarityCard.Pressed = static () => ScreenStack.current.Show<RankUpPerkInfoScreen>();
        availablePerks.SetData(rarity);
        Rarity[] others = [.. state.availableSchemas.Value.Where(entry => entry.Value.Count > 0 && entry.Key != rarity).Select(static entry => entry.Key).Order()];
        availableRaritiesList.IsShown = others.Length > 0;
        availableRaritiesList.SetItems(others, (chip, other) =>
        {
            chip.Text = other.ToString();
            chip.TextStyle = Theme.Strong with { Color = Theme.Lighter(Theme.Rarity[(int)other], 0.2f) };
            chip.Pressed = () => state.SelectRarity(other);
        });
    }

    static Button MakeChip() => new() { MinHeight = 54, Padding = new Edges(18, 6, 18, 12) };
}

/// <summary>How many perks the new card will have.</summary>
public sealed class AvailablePerksComponent : Part
{
    readonly Icon icon;
    readonly Label text;

    public AvailablePerksComponent()
    {
        (Arrangement, Gap, Align) = (Arrangement.Row, 10, Place.Left);
        Children = [icon = new Icon("FlagVariant", 34), text = new Label()];
    }

    // One for each step above Basic.
    public void SetData(Rarity rarity)
    {
        IsShown = rarity > Rarity.Basic;
        icon.Color = Theme.Rarity[(int)rarity];
        text.Text = Texts.RankUpNewPerks.With((int)rarity);
    }
}
