using Cindermoor.Interop;
using Hollin;
using Hollin.Screens;
using Orrery.Meta;

namespace Orrery.UI;

/// <summary>The round sign that a player has chosen for himself.</summary>
public sealed class AvatarImageComponent : Part
{
    ProfileConfig.AvatarSprite? sprite;
    Color frame = Theme.Bone;

    public AvatarImageComponent(float size = 82) => (Width, Height) = (size, size);

    /// <summary>Shows nothing for a player without one.</summary>
    public void SetAvatar(UserAvatar? avatar, int frameId = 0)
    {
        frame = ProfileConfig.instance.GetFrameSprite(frameId) ?? Theme.Bone;
        SetBasicAvatar(avatar is { AvatarTypeCase: UserAvatar.AvatarTypeOneofCase.BasicAvatarIndex } ? avatar.BasicAvatarIndex : -1);
    }

    public void SetBasicAvatar(int avatarId)
    {
        sprite = ProfileConfig.instance.GetAvatarSprite(avatarId);
        Repaint();
    }

    protected override float Outset => 4;

    protected override void OnPaint(IPainter painter)
    {
        if (sprite is { } shown)
            Emblem.Paint(painter, Area, shown.icon, shown.color, frame);
    }
}
