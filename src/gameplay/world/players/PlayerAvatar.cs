using Cindermoor.Interop;

namespace Orrery.Gameplay;

public struct PlayerAvatar : IStructComponent
{
    public UserAvatar? avatar;
}
