namespace Hollin;

/// <summary>The look of a tilemap's cell, which its tile fills in.</summary>
public struct TileData
{
    public TileData() { }

    public Sprite? sprite;

    /// <summary>Fills the cell if there is no sprite. A transparent colour shows nothing.</summary>
    public Color color = Color.white;

    /// <summary>Rotates and mirrors the sprite in its cell.</summary>
    public float4x4 transform = float4x4.identity;

    /// <summary>Template of an object that stands on the cell as long as the tile does.</summary>
    public Tessform? tessform;
}

/// <summary>
/// A type of cell. Tiles are compared by reference. The tilemap asks a tile for its look again when it changes, or when a neighbour that it depends on
/// does.
/// </summary>
public class Tile : ConfigAsset
{
    /// <summary>One unit of the sprite is as wide as a cell.</summary>
    [NotAuthored]
    public Sprite? sprite;

    public Color color = Color.white;

    [NotAuthored]
    public Tessform? tessform;

    public virtual void GetTileData(int3 position, Tilemap tilemap, ref TileData data) => (data.sprite, data.color, data.tessform) = (sprite, color, tessform);

    /// <summary>Called when the cell is shown.</summary>
    /// <param name="instance">The object that stands on it, if any.</param>
    public virtual bool StartUp(int3 position, Tilemap tilemap, Sceneprop? instance) => true;

    /// <summary>Called when the tile was set or removed. Updates all cells whose look depends on this one.</summary>
    public virtual void RefreshTile(int3 position, Tilemap tilemap) => tilemap.Refresh(position);
}
