namespace Hollin.Navigation;

/// <summary>Who walks on the mesh, and how finely it is made. Lengths in world units.</summary>
public record struct NavMeshSettings
{
    /// <summary>Queries name the agent type whose mesh they want.</summary>
    public int agentType;

    /// <summary>Obstacles are widened by it.</summary>
    public float radius;

    /// <summary>An obstacle that begins higher above the ground than this does not block.</summary>
    public float height;

    /// <summary>The highest step between neighbouring pieces of ground.</summary>
    public float climb;

    /// <summary>Patches of free ground smaller than this, in square units, are left out when obstacles enclose them.</summary>
    public float minRegionArea;

    /// <summary>Side of the squares that are made anew when an obstacle moves, in voxels; small values are raised to a side that pays.</summary>
    public int tileSize;

    /// <summary>Steps of height below this are no steps.</summary>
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
