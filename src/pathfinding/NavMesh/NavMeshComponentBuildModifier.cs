using Hollin.Navigation;

namespace Loam.ECS.Pathfinding;

/// <summary>Adds the triangles of a scene object: ground, or obstacles when the area is <see cref="NavMeshSource.NotWalkable"/>.</summary>
public sealed class NavMeshComponentBuildModifier : GraphModifierBase
{
    /// <summary>The object whose position, rotation and scale apply to the triangles. Null stands for the modifier's own object.</summary>
    public Sceneprop? component { get; set; }
    public NavMeshGeometry? mesh { get; set; }
    public int area { get; set; }

    public override void ApplyBeforeConnections(Graph graph)
    {
        if (graph is NavMeshGraph navMesh && mesh != null)
            navMesh.AddBuildSource(
                new NavMeshSource
                {
                    shape = NavMeshShape.Mesh,
                    area = area,
                    geometry = mesh,
                    transform = (component ?? prop).localToWorld,
                }
            );
    }
}
