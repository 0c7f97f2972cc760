using Hollin;
using Hollin.Screens;
using Orrery.Gameplay;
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
    Sides found;

    public SidesChoice()
    {
        (Arrangement, Width, Gap) = (Arrangement.Column, Length.Fill, 16);
        Children = [new Label(Texts.WorkshopSides, Theme.Heading with { Size = 25 }), choices];
    }

    public Sides selected => (Sides)choices.selected;

    /// <summary>A fair map stays fair unless its maker has chosen otherwise.</summary>
    public void Follow(MapData map)
    {
        if (selected == found)
            choices.selected = (int)(found = SidesExt.SidesOf(map));
    }
}
