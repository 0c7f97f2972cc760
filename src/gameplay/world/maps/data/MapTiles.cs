using Hollin.Look;
using Hollin.Modelling;
using Hollin.Navigation;
using Loam.ECS.Pathfinding;

namespace Orrery;

/// <summary>A tile that map files can name by a sign.</summary>
public abstract class MapTile : RuleTile
{
    /// <summary>Stands for the tile in the rows of a map.</summary>
    public char sign;

    /// <summary>Nobody walks here. World units; 0 lets everybody pass.</summary>
    public float obstacleHeight;

    /// <summary>How much ground it blocks, in world units; 0 is its whole cell.</summary>
    public float2 obstacleSize;

    internal NavMeshTilemapAddObstaclesGraphModifier.Item GetObstacle() => new()
    {
        requiredTile = this, tag = NavMeshSource.NotWalkable, height = obstacleHeight, customSize = obstacleSize.x > 0f, size = obstacleSize,
    };
}

/// <summary>A cell of ground. Kinds blend into each other, and what grows on them comes by itself.</summary>
public sealed class GroundTile : MapTile
{
    public GroundKind ground;
}

/// <summary>A wreck or a skeleton, seen from the other side in the eastern half of the map.</summary>
public sealed class LandmarkTile : MapTile
{
    public required ModelAsset? model;

    /// <summary>Degrees; 0 looks north, 90 east.</summary>
    public float yaw;

    public float scale = 1f;
}
