using Cindermoor.Interop;
using Loam.ECS;

namespace Orrery.Gameplay;

public struct PlayerAvatar : IStructComponent
{
    public UserAvatar? avatar;
}
