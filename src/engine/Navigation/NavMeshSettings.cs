namespace Hollin.Navigation;

/// <summary>Properties of the agents that use a mesh, and its precision. Lengths are in world units.</summary>
public record struct NavMeshSettings
{
    /// <summary>Identifies the mesh in queries.</summary>
    public int agentType;

    /// <summary>Radius of the agents. Obstacles are enlarged by it.</summary>
    public float radius;

    /// <summary>Height of the agents. Obstacles that start higher above the ground don't block.</summary>
    public float height;

    /// <summary>The highest step that agents can climb.</summary>
    public float climb;

    /// <summary>Free ground that is enclosed by obstacles is removed if its area is smaller than this, in square units.</summary>
    public float minRegionArea;

    /// <summary>Side length of the tiles that are rebuilt when an obstacle moves, in voxels. Values that are too small to be efficient are increased.</summary>
    public int tileSize;

    /// <summary>Height differences below this are ignored.</summary>
    public float voxelSize;

    public NavMeshSettings()
    {
        radius = 0.5f;
        height = 1f;
        minRegionArea = 1f;
        tileSize = 1;
        voxelSize = 0.17f;
    }
}
