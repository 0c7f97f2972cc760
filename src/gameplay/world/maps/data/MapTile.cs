using Hollin.Navigation;

namespace Orrery.Gameplay;

/// <summary>A tile that has a sign in map files.</summary>
public abstract class MapTile : RuleTile
{
    /// <summary>The character for this tile in the rows of a map.</summary>
    public char sign;

    /// <summary>If this is above 0, the tile blocks units. In world units.</summary>
    public float obstacleHeight;

    /// <summary>Size of the blocked area, in world units; 0 for the whole cell.</summary>
    public float2 obstacleSize;

    public NavMeshTilemapAddObstaclesGraphModifier.Item GetObstacle() =>
        new()
        {
            requiredTile = this,
            tag = NavMeshSource.NotWalkable,
            height = obstacleHeight,
            customSize = obstacleSize.x > 0f,
            size = obstacleSize,
        };
}
