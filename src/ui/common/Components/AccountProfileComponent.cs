using Cindermoor.Interop;
using Hollin.Screens;

namespace Orrery.UI;

/// <summary>Summary of an account.</summary>
public sealed class AccountProfileComponent : Part
{
    readonly AvatarImageComponent profileAvatar = new(130);
    readonly Label profileName =
            new("", Theme.Title)
            {
                IsRich = false,
                MaxLines = 1,
                MaxWidth = 420,
                SmallestScale = 0.7f,
            },
        profileRating = new("", Theme.Value with { Color = Theme.Amber }),
        profileLoginType = new("", Theme.Note);

    public AccountProfileComponent()
    {
        (Arrangement, Gap, Align) = (Arrangement.Column, 16, Place.Top);
        Children = [profileAvatar, profileName, new Row { Gap = 8, Children = [new Icon("Trophy", 28, Theme.Amber), profileRating] }, profileLoginType];
    }

    public void SetData(UserProfile.Types.Base? profile, LoginType loginType)
    {
        profileAvatar.SetAvatar(profile?.Avatar);
        profileName.Text = profile?.Name;
        profileRating.Text = StringFormatUtils.Number(profile?.Rating ?? 0);
        profileLoginType.Text = loginType.ToString();
    }
}
