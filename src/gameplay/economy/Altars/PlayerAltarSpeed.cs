using Loam.ECS;

namespace Orrery.Gameplay;

// On players: 1 without an altar.

public struct PlayerAltarSpeed : IStructComponent
{
    public float factor;
}
