using Cindermoor.Interop;
using Hollin;
using Hollin.Screens;
using Loam.ECS;

namespace Orrery.UI;

/// <summary>What a unit can do at its level, and what the next one adds.</summary>
public sealed class PropertiesComponent : Part
{
    readonly ListPart<PropertyComponent> list;
    readonly Part nextLevel;
    readonly Label heading;
    int request;

    public PropertiesComponent()
    {
        (Arrangement, Width, Gap) = (Arrangement.Column, Length.Fill, 16);
        Children =
        [
            new Row
            {
                Width = Length.Fill,
                Children =
                [
                    heading = new Label(style: Theme.Heading),
                    new Space(),
                    nextLevel = new Label(Texts.StatNextLevel, Theme.Note with { Color = Theme.Mint }),
                ],
            },
            list = new ListPart<PropertyComponent>(static () => new PropertyComponent())
            {
                Arrangement = Arrangement.Grid(2),
                Width = Length.Fill,
                Gap = 12,
            },
        ];
    }

    /// <param name="configHeader">The unit's small template; the full one is loaded, so that the list may be filled a little later.</param>
    /// <param name="hasNextLevel">Shows what it adds.</param>
    public void SetData(DataConfig configHeader, Cindermoor.Interop.Card card, bool hasNextLevel) => Load(configHeader, card, hasNextLevel).Forget();

    async Task Load(DataConfig configHeader, Cindermoor.Interop.Card card, bool hasNextLevel)
    {
        int mine = ++request,
            level = card.Level;
        var config = await CardPictures.units.LoadDataConfig(configHeader);
        // Another card is shown by now.
        if (mine != request || State >= PartState.DeInitializing)
            return;
        heading.Text = Texts.StatAtLevel.With(level);
        nextLevel.IsShown = hasNextLevel;
        float strength = card.Type == Cindermoor.Interop.UnitType.Unit ? RarityPower.StrengthOf(card.Rarity) : 1f;
        list.SetItems(UnitStatistics.Of(config, level, hasNextLevel, strength), static (item, entry) => item.SetInfo(entry));
    }
}
