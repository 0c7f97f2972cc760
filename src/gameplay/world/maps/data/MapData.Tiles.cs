namespace Orrery.Gameplay;

public partial class MapData
{
    static readonly TileMapBorder[] areas = [TileMapBorder.None, TileMapBorder.Top, TileMapBorder.Bottom, TileMapBorder.Left, TileMapBorder.Right];

    public int[]? GetTiles(TileMapLayer layer, TileMapBorder border)
    {
        if (!HasTiles(layer, border))
            return null;
        return LayerOf(layer, border);
    }

    public void SetTiles(TileMapLayer layer, int[] tiles, TileMapBorder border)
    {
        if (HasTiles(layer, border))
            LayerOf(layer, border) = tiles;
    }

    /// <summary>Copies a layer to a tilemap.</summary>
    /// <param name="setDefaultTile">Cells without a tile get the palette's default tile.</param>
    public void LoadTilesTo(Tilemap map, TileMapPalette palette, TileMapLayer layer, bool setDefaultTile, bool loadBorders)
    {
        foreach (var border in loadBorders ? areas : areas.AsSpan(0, 1))
        {
            if (GetTiles(layer, border) is not { } indexes)
                return;
            var box = GetBounds(border);
            var block = palette.GetArray(indexes, layer, setDefaultTile);
            FixBounds(ref block, box);
            map.SetBlock(box, block);
        }
    }

    /// <summary>Copies a layer from a tilemap.</summary>
    public void SaveTiles(Tilemap map, TileMapPalette palette, TileMapLayer layer)
    {
        if (!HasTiles(layer, TileMapBorder.None))
            return;
        foreach (var border in areas)
            SetTiles(layer, palette.GetArray(map.GetBlock(GetBounds(border))), border);
        SetDirty();
    }

    /// <summary>Returns the neighbours in this order: above, right, below, left.</summary>
    public static List<(Tile? tile, int3 cell)> GetNearestTiles(Tilemap map, int3 cell)
    {
        int3[] around = [cell + new int3(0, 1, 0), cell + new int3(1, 0, 0), cell - new int3(0, 1, 0), cell - new int3(1, 0, 0)];
        return [.. around.Select(at => (map.GetTile(at), at))];
    }

    static bool HasTiles(TileMapLayer layer, TileMapBorder border) =>
        layer is >= TileMapLayer.Back and <= TileMapLayer.Front && border is >= TileMapBorder.None and < TileMapBorder.Any;

    ref int[] LayerOf(TileMapLayer layer, TileMapBorder border)
    {
        switch (layer)
        {
            case TileMapLayer.Back:
                return ref Pick(border, ref backTiles, ref backTilesBorderTop, ref backTilesBorderBottom, ref backTilesBorderLeft, ref backTilesBorderRight);
            case TileMapLayer.Main:
                return ref Pick(border, ref tiles, ref tilesBorderTop, ref tilesBorderBottom, ref tilesBorderLeft, ref tilesBorderRight);
            default:
                return ref Pick(
                    border,
                    ref frontTiles,
                    ref frontTilesBorderTop,
                    ref frontTilesBorderBottom,
                    ref frontTilesBorderLeft,
                    ref frontTilesBorderRight
                );
        }
    }

    static ref int[] Pick(TileMapBorder border, ref int[] main, ref int[] top, ref int[] bottom, ref int[] left, ref int[] right)
    {
        switch (border)
        {
            case TileMapBorder.Top:
                return ref top;
            case TileMapBorder.Bottom:
                return ref bottom;
            case TileMapBorder.Left:
                return ref left;
            case TileMapBorder.Right:
                return ref right;
            default:
                return ref main;
        }
    }
}
