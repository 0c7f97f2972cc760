using Cindermoor.Interop;
using Hollin;
using Hollin.Screens;

namespace Orrery.UI;

/// <summary>The player's name and progress.</summary>
public sealed class ProfileButton : Button
{
    readonly AvatarImageComponent avatar = new(82);
    readonly Label name = new("", Theme.Heading)
    {
        IsRich = false,
        MaxLines = 1,
        MaxWidth = 330,
        SmallestScale = 0.7f,
    };
    readonly NumberLabel rating = new()
    {
        Style = Theme.Value with { Size = 22, Color = Theme.Amber },
        Formatter = static value => StringFormatUtils.Number((int)value),
    };
    readonly Label league = new("", Theme.Note);

    public ProfileButton()
    {
        Style = null;
        Background = Theme.Panel;
        Radius = Theme.TileRadius;
        Padding = new Edges(12, 12, 40, 12);
        Align = Place.Left;
        Children =
        [
            new Row
            {
                Gap = 16,
                Children = [avatar, new Column { Children = [name, new Row { Gap = 8, Children = [new Icon("Trophy", 24, Theme.Amber), rating, league] }] }],
            },
        ];
    }

    public void SetProfile(UserProfile profile)
    {
        name.Text = profile.Base.Name;
        avatar.SetAvatar(profile.Base.Avatar);
        rating.Set(profile.Base.Rating);
        league.Text = new TextRef($"League.{profile.League}") { fallback = StringFormatUtils.LeagueToString(profile.League) };
    }
}
