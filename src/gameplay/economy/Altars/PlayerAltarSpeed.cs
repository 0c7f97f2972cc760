using Loam.ECS;

namespace Orrery.Gameplay;

public struct PlayerAltarSpeed : IStructComponent
{
    public float factor;
}
