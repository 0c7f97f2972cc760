using Hollin.Navigation;

namespace Orrery.Gameplay;

/// <summary>A tile that map files can name by a sign.</summary>
public abstract class MapTile : RuleTile
{
    /// <summary>Stands for the tile in the rows of a map.</summary>
    public char sign;

    /// <summary>Above 0 the tile blocks units. In world units.</summary>
    public float obstacleHeight;

    /// <summary>How much ground it blocks, in world units; 0 is its whole cell.</summary>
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
