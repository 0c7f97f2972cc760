namespace Hollin;

/// <summary>What a cell of a tilemap shows. A tile fills it in for each cell.</summary>
public struct TileData
{
    public TileData() { }

    public Sprite? sprite;

    /// <summary>Fills the cell when there is no sprite; transparent shows nothing.</summary>
    public Color color = Color.white;

    /// <summary>Turns and mirrors the sprite within its cell.</summary>
    public float4x4 transform = float4x4.identity;

    /// <summary>An object that stands on the cell as long as the tile does.</summary>
    public Tessform? tessform;
}

/// <summary>
/// A kind of cell. Tilemaps compare tiles by identity. They ask a tile what to show whenever it, or a neighbour that
/// it watches, has changed.
/// </summary>
public class Tile : ConfigAsset
{
    /// <summary>One unit of it is as wide as a cell.</summary>
    [NotAuthored]
    public Sprite? sprite;

    public Color color = Color.white;

    [NotAuthored]
    public Tessform? tessform;

    public virtual void GetTileData(int3 position, Tilemap tilemap, ref TileData data) => (data.sprite, data.color, data.tessform) = (sprite, color, tessform);

    /// <summary>The cell has been shown.</summary>
    /// <param name="instance">The object that stands on it, if any.</param>
    public virtual bool StartUp(int3 position, Tilemap tilemap, Sceneprop? instance) => true;

    /// <summary>The tile was set here, or taken away. Asks the tilemap to show anew what depends on it.</summary>
    public virtual void RefreshTile(int3 position, Tilemap tilemap) => tilemap.Refresh(position);
}
