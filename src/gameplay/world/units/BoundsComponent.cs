using Loam.ECS;

namespace Orrery.Gameplay;

public struct BoundsComponent : IStructComponent
{
    public Bounds bounds;
}
