namespace Orrery.Gameplay;

/// <summary>Places one of several objects on every other cell, like the dark squares of a chessboard.</summary>
public sealed class TreeRuleTile : MapTile
{
    /// <summary>Objects are placed where both coordinates are divisible by these numbers, or neither is.</summary>
    public int2 positionSkip = new(2, 2);

    /// <summary>Replaces this tile on the cells between the objects.</summary>
    public Tile? defaultTile;

    /// <summary>A random one is chosen for each cell. Null leaves the cell empty.</summary>
    public Tessform?[] tessforms = [];

    /// <summary>While the workshop is open, the tiles between the objects aren't replaced.</summary>
    public static bool editMode;

    public override bool RuleMatches(TileRule rule, int3 position, Tilemap tilemap, ref float4x4 transform) =>
        HasObject(position) && base.RuleMatches(rule, position, tilemap, ref transform);

    public override void GetTileData(int3 position, Tilemap tilemap, ref TileData data)
    {
        base.GetTileData(position, tilemap, ref data);
        if (tessforms.Length > 0)
            data.tessform = Engine.current.random.Pick(tessforms) ?? data.tessform;
    }

    public override bool StartUp(int3 position, Tilemap tilemap, Sceneprop? instance)
    {
        if (!HasObject(position))
        {
            instance?.Destroy();
            return false;
        }
        bool isReady = base.StartUp(position, tilemap, instance);
        instance?.Get<RandomizeSprite>()?.OnStartup();
        return isReady;
    }

    public override void RefreshTile(int3 position, Tilemap tilemap)
    {
        if (!editMode && tilemap.GetTile(position) == this)
        {
            if (!HasObject(position))
                tilemap.SetTile(position, defaultTile);
            else if (tilemap.GetInstance(position) != null)
                tilemap.SetTile(position + new int3(0, 0, 1), this);
        }
        base.RefreshTile(position, tilemap);
    }

    bool HasObject(int3 position) => position.x % positionSkip.x == 0 == (position.y % positionSkip.y == 0);
}
