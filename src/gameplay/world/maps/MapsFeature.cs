namespace Orrery.Gameplay;

/// <summary>
/// Contains all maps and the current one. A map is in the world's x-z plane and centred on the origin. The x axis of its cells is the world's x, and their
/// y axis is the world's z.
/// </summary>
public sealed class MapsFeature : Feature
{
    /// <summary>Raised after a map was loaded.</summary>
    public GlobalEvent? onMapLoaded;

    /// <summary>The map in the background of the main screen.</summary>
    public string MainMenuMapName = "";

    public MapViewSourceItem[] mapViewSourceItems = [];

    /// <summary>Used for palettes without a view of their own.</summary>
    public AssetRef<Tessform> mapViewSource;

    /// <summary>The battle maps. Matches refer to them by id.</summary>
    public AssetRef<MapData>[] maps = [];

    /// <summary>Maps that are only used when requested by name: the main menu's map and the lessons.</summary>
    public AssetRef<MapData>[] specialMaps = [];

    /// <summary>Trigger packages that can be placed on maps.</summary>
    public AssetRef<MapSpecialTrigger>[] packages = [];

    /// <summary>Size of a cell in world units.</summary>
    public float cellSize = 5f;

    /// <summary>Maps by path; null if a map can't be read.</summary>
    readonly Dictionary<string, MapData?> loadedMaps = new(StringComparer.Ordinal);
    readonly List<string> mapFaults = [];

    /// <summary>Prefix of a map's name for a battle on the workshop's copy of this map.</summary>
    public const string workshopMark = "workshop:";

    /// <summary>Created or changed in the workshop, and kept between battles, which only read them.</summary>
    public static readonly List<MapData> workshopMaps = [];

    /// <inheritdoc cref="workshopMaps"/>
    public static readonly List<MapSpecialTrigger> workshopTriggers = [];

    public Entity mapEntity { get; internal set; }
    public ViewId mapViewSourceId { get; private set; }

    /// <summary>Mistakes of the current map's author, one sentence each. Its triggers may add more during the battle.</summary>
    public List<string> mapWarnings { get; internal set; } = [];

    /// <summary>The view of the current map.</summary>
    public ScenescriptView? mapViewInstance { get; private set; }

    protected override void OnConstruct()
    {
        AddSystem<MapLoadSystem>();
        AddSystem<MapInitializationSystem>();
    }

    protected override void OnDeconstruct()
    {
        Engine.current.assets.Release(this);
        loadedMaps.Clear();
        mapFaults.Clear();
        mapEntity = Entity.Empty;
        mapViewInstance = null;
    }

    public AssetRef<Tessform> GetMapViewSource(PaletteType paletteType)
    {
        foreach (var item in mapViewSourceItems)
            if (item.paletteType == paletteType)
                return item.mapViewSource;
        return mapViewSource;
    }

    public async Task LoadView(MapData mapData)
    {
        var source = GetMapViewSource(mapData.paletteType);
        if (source.isEmpty)
            throw new BattleLoadException(
                $"Nothing shows maps of the kind {mapData.paletteType}. Set \"mapViewSource\" of MapsFeature in battle/features.json."
            );
        mapViewSourceId = await world.LoadViewSource(source, this);
    }

    public void SetInstance(ScenescriptView mapView) => mapViewInstance = mapView;

    /// <summary>Searches the battle maps first, then those of the workshop. Triggers use the id for maps whose name is too long.</summary>
    public MapData? GetMapDataById(int mapId) => AllMaps().FirstOrDefault(map => map.id == mapId) ?? workshopMaps.Find(map => map.id == mapId);

    /// <summary>Searches the battle maps first, then those of the workshop. With <see cref="workshopMark"/>, returns the workshop's copy.</summary>
    public MapData? GetMapDataByName(string name) =>
        name.StartsWith(workshopMark, StringComparison.Ordinal)
            ? GetWorkshopMap(name[workshopMark.Length..])
            : FindAuthored(name) ?? workshopMaps.Find(map => map.name == name);

    /// <summary>Returns a map for editing. Battle maps are copied first, since matches, rooms and replays continue to use the original.</summary>
    public MapData? GetWorkshopMap(string name)
    {
        if (workshopMaps.Find(map => map.name == name) is { } known)
            return known;
        if (FindAuthored(name)?.Clone() is not { } copy)
            return null;
        workshopMaps.Add(copy);
        return copy;
    }

    /// <summary>Returns the game's own map from which another one was copied, perhaps under another name; null if there is none.</summary>
    internal MapData? GetOriginal(MapData copy) => AllMaps().FirstOrDefault(map => map != copy && map.staticId == copy.staticId);

    /// <summary>Whether the game itself contains a map or package with this name.</summary>
    public bool IsAuthored(string name) => FindAuthored(name) != null || Array.Exists(packages, package => package.Load(this).name == name);

    /// <summary>Returns a copy of the package for editing, since maps continue to use the original.</summary>
    public MapSpecialTrigger? GetMapSpecialTriggerByName(string name)
    {
        if (workshopTriggers.Find(package => package.name == name) is { } known)
            return known;
        if (Array.Find(GetPackages(), package => package.name == name)?.Clone() is not { } copy)
            return null;
        copy.OnValidate();
        workshopTriggers.Add(copy);
        return copy;
    }

    /// <summary>Returns the workshop's versions first, then all other packages.</summary>
    public MapSpecialTrigger[] GetPackages() =>
        [.. workshopTriggers.Concat(packages.Select(package => package.Load(this))).DistinctBy(static package => package.name)];

    /// <summary>Chooses one of the battle maps, which is the same for all players of the match.</summary>
    public int GetRandomMapId(long matchId)
    {
        MapData[] battleMaps = [.. AllMaps().Where(IsBattleMap)];
        return matchId > 0 ? battleMaps[matchId % battleMaps.Length].id : Engine.current.random.Pick(battleMaps).id;
    }

    /// <summary>Whether the map can be used for matches; -1 stands for any map.</summary>
    public bool IsForMatches(int mapId) => mapId == -1 || AllMaps().Any(map => map.id == mapId && IsBattleMap(map));

    bool IsBattleMap(MapData map) => !Array.Exists(specialMaps, special => special.path == map.path);

    /// <summary>Returns the battle maps, followed by workshop maps that aren't copies of them.</summary>
    public MapData[] GetMaps() => [.. AllMaps().Concat(workshopMaps).DistinctBy(static map => map.name)];

    public int[] GetMapIds() => [.. AllMaps().Select(map => map.id)];

    public void AddMap(MapData map) => workshopMaps.Add(map);

    public void AddMapSpecialTrigger(MapSpecialTrigger package) => workshopTriggers.Add(package);

    public float3 GetCellSize() => new(cellSize, 0f, cellSize);

    /// <summary>Returns the centre of the cell.</summary>
    public float3 CellToWorld(int3 cell) => new(cell.x * cellSize + cellSize * 0.5f, 0f, cell.y * cellSize + cellSize * 0.5f);

    /// <summary>Returns the lower left corner of the cell. Positions in a placed package are relative to it.</summary>
    public float3 CellToCorner(int3 cell) => new(cell.x * cellSize, 0f, cell.y * cellSize);

    /// <summary>Returns the cell that contains the position.</summary>
    public int3 WorldToCell(float3 position) => new((int)MathF.Floor(position.x / cellSize), (int)MathF.Floor(position.z / cellSize), 0);

    /// <summary>The map's depth is the y extent.</summary>
    public Hollin.Bounds GetMapBounds(MapData mapData) => new(float3.zero, new float3(mapData.size.x * cellSize * 0.5f, mapData.size.y * cellSize * 0.5f, 0f));

    public Hollin.Bounds GetCurrentMapBounds() => GetMapBounds(mapEntity.Read<MapId>().data);

    public int2 GetCurrentMapSize() => mapEntity.Read<MapId>().data.size;

    /// <summary>Returns the faults of maps that can't be read. The other maps can still be played.</summary>
    public string GetMapFaults()
    {
        _ = AllMaps().Count();
        return string.Join('\n', mapFaults);
    }

    MapData? FindAuthored(string name) =>
        maps.Concat(specialMaps).Where(map => map.path?.EndsWith($"/{name}", StringComparison.Ordinal) == true).Select(Read).FirstOrDefault();

    // PERF: maps are read one by one until the requested one is found. Reading all of them at the start of the program takes 100 ms.
    IEnumerable<MapData> AllMaps() => maps.Concat(specialMaps).Select(Read).OfType<MapData>();

    MapData? Read(AssetRef<MapData> map)
    {
        if (loadedMaps.TryGetValue(map.path ?? "", out var known))
            return known;
        MapData? read = null;
        try
        {
            read = map.Load(this);
        }
        catch (AssetException e)
        {
            mapFaults.AddRange(e.faults);
        }
        return loadedMaps[map.path ?? ""] = read;
    }
}

/// <summary>The view that displays the maps of a palette.</summary>
public struct MapViewSourceItem
{
    public PaletteType paletteType;
    public AssetRef<Tessform> mapViewSource;
}
