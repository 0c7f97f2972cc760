using Hollin;

namespace Loam.ECS.Pathfinding.Features;

/// <summary>The unit follows a field of directions to the point.</summary>
public struct PathFlowField : IStructComponent
{
    public float3 to;
}
