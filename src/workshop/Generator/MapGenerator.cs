using Hollin;
using Orrery.Gameplay;

namespace Orrery.Workshop;

/// <summary>
/// Invents a map whose sides mirror each other: places for zones, the players' bases, ways between them, flags, buildings,
/// and the ground. The same seed and settings always give the same map.
/// </summary>
public sealed partial class MapGenerator : ConfigAsset
{
    /// <summary>Not 0.</summary>
    [NotAuthored]
    public uint seed = 1;

    /// <summary>The map's size in cells.</summary>
    [NotAuthored]
    public int sizeX,
        sizeY;

    /// <summary>From 2 to 8, and no more than there are points.</summary>
    [NotAuthored]
    public int playersCount = 2;

    /// <summary>World units from the map's edge in which neither flags nor buildings stand.</summary>
    public int borderPadding = 8;

    /// <summary>World units from the map's edge in which no zone has its middle.</summary>
    public int borderPaddingLevel2 = 16;

    /// <summary>World units around the map that are painted with it.</summary>
    public int borderMargin = 20;

    /// <summary>World units.</summary>
    public float cellSize = 5f;

    /// <summary>One zone for each.</summary>
    [NotAuthored]
    public int pointsCount = 2;

    /// <summary>The map looks the same when it is turned by half, not in a mirror.</summary>
    [NotAuthored]
    public bool diagonal;

    /// <summary>Tries for each point, and for the buildings of two zones that face each other.</summary>
    public int checkIterations = 60;

    public int maxBuildingsPerZone = 3;

    /// <summary>Cells that a way is wide.</summary>
    public int roadSize = 2;

    /// <summary>World units.</summary>
    public float minZoneRange = 18f,
        maxZoneRange = 28f;

    /// <summary>World units between the middles of two zones.</summary>
    public float minDistanceBetween = 30f;

    /// <summary>How far ways lead from a base and from any other point, in widths of the map.</summary>
    public float mainBaseDistanceRoute = 0.45f,
        otherDistanceRoute = 0.35f;

    /// <summary>World units that are kept free.</summary>
    public float buildingRadius = 4f,
        mainBaseRadius = 9f,
        flagRadius = 3f;

    /// <summary>World units of a zone's reach for each building in it.</summary>
    public float buildingPerRange = 10f;

    [NotAuthored]
    public TileMapPalette palette = null!;

    [NotAuthored]
    public float2[] points = [],
        basePoints = [];

    [NotAuthored]
    public List<Route> routes = [];

    /// <summary>In the order of the points.</summary>
    [NotAuthored]
    public List<Zone> zones = [];

    SeededRandom rnd;

    public readonly record struct Route(long index, float3 from, float3 to);

    /// <summary>Cells count row by row from the lower left one. Copies share the lists.</summary>
    public struct Zone
    {
        public int centerIndex;

        /// <summary>The point's own place when a player starts there, else -1.</summary>
        public int mainBaseIndex;

        /// <summary>-1 until there is a flag.</summary>
        public int flagIndex;

        public float range;
        public List<int> buildings;

        /// <summary>The cells that make up the zone.</summary>
        public List<int> offsets;

        /// <summary>Half of the square, in cells, in which they lie.</summary>
        public int sizeX,
            sizeY;
    }

    // A zone faces the one of the mirrored point. One that is left over lies in the middle and faces itself.
    int pairedCount => pointsCount - pointsCount % 2;

    public void Generate()
    {
        rnd = new SeededRandom(seed);
        PlacePoints();
        PickBasePoints();
        ConnectPoints();
        MakeZones();
        PlaceFlags();
        PlaceBuildings();
        Paint();
    }

    /// <summary>The cell at a place; of a larger grid when the painted strip around the map counts too.</summary>
    public int GetIndexByPosition(float3 pos, bool withMargin)
    {
        var size = GridSize(withMargin);
        int column = math.clamp((int)MathF.Ceiling(pos.x / cellSize + size.x / 2f), 0, size.x - 1);
        int row = math.clamp((int)MathF.Ceiling(pos.z / cellSize + size.y / 2f), 0, size.y - 1);
        return row * size.x + column;
    }

    /// <summary>The middle of a cell.</summary>
    public float3 GetPositionByIndex(int index, bool withMargin)
    {
        var size = GridSize(withMargin);
        var (row, column) = Math.DivRem(index, size.x);
        return new float3(cellSize * (column - size.x / 2f) + cellSize / 2f, 0f, cellSize * (row - size.y / 2f) + cellSize / 2f);
    }

    /// <summary>Too close to the map's edge for anything to stand there.</summary>
    public bool IsOutOfPadding(float3 pos) =>
        math.abs(pos.x) >= cellSize * sizeX / 2f - borderPadding || math.abs(pos.z) >= cellSize * sizeY / 2f - borderPadding;

    /// <summary>The place that the other side has there.</summary>
    public float3 MirrorPosition(float3 pos) => new(-pos.x, 0f, diagonal ? -pos.z : pos.z);

    float2 Mirror(float2 point) => new(-point.x, diagonal ? -point.y : point.y);

    int2 GridSize(bool withMargin)
    {
        int margin = withMargin ? (int)(borderMargin * 2 / cellSize) : 0;
        return new int2(sizeX + margin, sizeY + margin);
    }

    static float3 OnGround(float2 point) => new(point.x, 0f, point.y);
}
