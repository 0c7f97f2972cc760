using Hollin;
using Hollin.Screens;

namespace Orrery.UI;

/// <summary>Replaces an empty list: a waiting fighter, and the reason.</summary>
sealed class EmptyListNote : Part
{
    readonly Label reason;

    public EmptyListNote(Caption text = default)
    {
        (Anchor, Arrangement, Align, IsHiddenByDefault) = (Place.Center, Arrangement.Column, Place.Top, true);
        Children =
        [
            new GroupView("look/groups/quiet", 900, Theme.Side[CardPictures.own], "fiddler"),
            reason = new Label(text, Theme.Title)
            {
                MaxWidth = 900,
                Align = Place.Top,
                IsBalanced = true,
            },
        ];
    }

    /// <summary>Null hides it.</summary>
    public void SetInfo(TextRef? why) => (reason.Text, IsShown) = (why, why != null);
}
