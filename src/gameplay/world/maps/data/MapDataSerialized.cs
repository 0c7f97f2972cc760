namespace Orrery.Gameplay;

/// <summary>A map without triggers, units and borders.</summary>
public struct MapDataSerialized
{
    public int id,
        version,
        sizeX,
        sizeY;
    public int[] backTiles,
        tiles,
        frontTiles;
    public List<MapData.Zone> zones;
    public List<MapData.DropZone> dropZones;
    public List<MapData.MistZone> mistZones;
}

public partial class MapData
{
    public MapDataSerialized SerializePrepare() =>
        new()
        {
            id = id,
            version = version,
            sizeX = (int)sizeX,
            sizeY = sizeY,
            backTiles = backTiles,
            tiles = tiles,
            frontTiles = frontTiles,
            zones = zones,
            dropZones = dropZones,
            mistZones = mistZones,
        };

    public void DeserializePrepare(MapDataSerialized data)
    {
        id = data.id;
        version = data.version;
        sizeX = (MapSizeX)data.sizeX;
        sizeY = data.sizeY;
        (backTiles, tiles, frontTiles) = (data.backTiles, data.tiles, data.frontTiles);
        (zones, dropZones, mistZones) = (data.zones, data.dropZones, data.mistZones);
    }
}
