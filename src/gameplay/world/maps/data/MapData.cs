using Loam.ECS;

namespace Orrery.Map;

/// <summary>
/// An authored map: tiles, pre-placed units, zones and mist. Cells count from the map's middle, x to the right and y up the
/// map. A battle never changes it.
/// </summary>
public class MapData : ConfigAsset
{
    /// <summary>Matches name the map by it.</summary>
    public required int id;

    /// <summary>Low half of the ids of this map's triggers, folders and locations.</summary>
    public uint staticId;

    /// <summary>Grows with each edit.</summary>
    public int version;

    /// <summary>Width in cells: 20, 32, 40, 44, 48, 50, 52, 54, 56, 60, 80 or 100.</summary>
    public int sizeX = 40;

    /// <summary>Depth in cells; half of the width.</summary>
    public int sizeY;

    public PaletteType paletteType;

    /// <summary>What stands on no zone.</summary>
    public List<Unit> units = [];

    public List<Zone> zones = [];
    public List<MistZone> mistZones = [];
    public List<DropZone> dropZones = [];

    /// <summary>A unit or building that the map places.</summary>
    public sealed class Unit
    {
        public int3 position;
        /// <summary>A unit type id.</summary>
        public int unitType;
        public Player owner;
        /// <summary>Mana in a mine.</summary>
        public int resourceValue;
        /// <summary>Leaves no ruin.</summary>
        public bool buildingOnce;
    }

    public sealed class Zone
    {
        public List<int3> points = [];
        public List<Unit> units = [];
        public Player owner;
        /// <summary>Which tile of the zones' palette marks it in the editor.</summary>
        public int tile;
    }

    public sealed class MistZone
    {
        public List<int3> points = [];
    }

    /// <summary>Where boxes with mana drop.</summary>
    public sealed class DropZone
    {
        public int3 position;
        /// <summary>World units around the middle.</summary>
        public float range;
        /// <summary>Seconds between two drops, from and to.</summary>
        public float2 fromToTime;
        /// <summary>Mana in a box, from and to.</summary>
        public int2 fromToValue;
    }
}
