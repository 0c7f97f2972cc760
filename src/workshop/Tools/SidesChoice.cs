using Hollin;
using Hollin.Screens;
using Orrery.UI;

namespace Orrery.Workshop;

/// <summary>On which other sides of the map a tool does the same.</summary>
sealed class SidesChoice : Part
{
    readonly Choices choices = new(
        2,
        new[] { Texts.WorkshopSidesOne, Texts.WorkshopSidesMirrored, Texts.WorkshopSidesTurned, Texts.WorkshopSidesAll }.Select(static name => new Choice(
            Color.Hex("2F6C78"),
            name
        )
        {
            Width = 167,
            Height = 54,
        })
    );

    public SidesChoice()
    {
        (Arrangement, Width, Gap) = (Arrangement.Column, Length.Fill, 16);
        Children = [new Label(Texts.WorkshopSides, Theme.Heading with { Size = 25 }), choices];
    }

    public Sides selected => (Sides)choices.selected;

    /// <summary>A fair map stays fair unless its maker has chosen otherwise, with whatever tool.</summary>
    public void Follow(WorkshopScreen screen)
    {
        var found = SidesExt.SidesOf(screen.mapData);
        choices.Changed = chosen => screen.chosenSides = (Sides)chosen == found ? null : (Sides)chosen;
        choices.selected = (int)(screen.chosenSides ?? found);
    }
}
