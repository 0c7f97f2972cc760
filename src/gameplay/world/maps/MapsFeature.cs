namespace Orrery.Gameplay;

/// <summary>
/// The maps, and the one that is loaded. The map lies in the world's x-z plane, centred on the origin: cell x runs along
/// x, cell y along z.
/// </summary>
public sealed class MapsFeature : Feature
{
    /// <summary>Raised after a map was loaded.</summary>
    public GlobalEvent? onMapLoaded;

    /// <summary>Plays behind the main screen.</summary>
    public string MainMenuMapName = "";

    public MapViewSourceItem[] mapViewSourceItems = [];

    /// <summary>For palettes without a view of their own.</summary>
    public AssetRef<Tessform> mapViewSource;

    /// <summary>The battle maps; matches name them by id.</summary>
    public AssetRef<MapData>[] maps = [];

    /// <summary>Played only by those who name them: the main menu's map and the lessons.</summary>
    public AssetRef<MapData>[] specialMaps = [];

    /// <summary>Trigger packages that can be placed on maps.</summary>
    public AssetRef<MapSpecialTrigger>[] packages = [];

    /// <summary>World units along the edge of a cell.</summary>
    public float cellSize = 5f;

    /// <summary>By path; null for one that cannot be read.</summary>
    readonly Dictionary<string, MapData?> loadedMaps = new(StringComparer.Ordinal);
    readonly List<string> mapFaults = [];

    /// <summary>Prefix of a map's name for a battle on the workshop's copy of this map.</summary>
    public const string workshopMark = "workshop:";

    /// <summary>
    /// Made or changed in the workshop. They outlive the battles, which only read them.
    /// </summary>
    public static readonly List<MapData> workshopMaps = [];

    /// <inheritdoc cref="workshopMaps"/>
    public static readonly List<MapSpecialTrigger> workshopTriggers = [];

    public Entity mapEntity { get; internal set; }
    public ViewId mapViewSourceId { get; private set; }

    /// <summary>What the loaded map's maker has forgotten, a sentence each. Its triggers may add some later.</summary>
    public List<string> oversights { get; internal set; } = [];

    /// <summary>The loaded map on screen.</summary>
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

    /// <summary>Battle maps first, then those of the workshop: triggers name by id what has too long a name.</summary>
    public MapData? GetMapDataById(int mapId) => AllMaps().FirstOrDefault(map => map.id == mapId) ?? workshopMaps.Find(map => map.id == mapId);

    /// <summary>Battle maps first, then those of the workshop; with <see cref="workshopMark"/> as the workshop has it.</summary>
    public MapData? GetMapDataByName(string name) =>
        name.StartsWith(workshopMark, StringComparison.Ordinal)
            ? GetWorkshopMap(name[workshopMark.Length..])
            : FindAuthored(name) ?? workshopMaps.Find(map => map.name == name);

    /// <summary>To be edited. A battle map is copied first: matches, rooms and replays go on reading its file.</summary>
    public MapData? GetWorkshopMap(string name)
    {
        if (workshopMaps.Find(map => map.name == name) is { } known)
            return known;
        if (FindAuthored(name)?.Clone() is not { } copy)
            return null;
        workshopMaps.Add(copy);
        return copy;
    }

    /// <summary>Whether the game itself has a map or package of this name.</summary>
    public bool IsAuthored(string name) => FindAuthored(name) != null || Array.Exists(packages, package => package.Load(this).name == name);

    /// <summary>To be edited, and so a copy: maps go on reading the package's file.</summary>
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

    /// <summary>As the workshop has them, then the others.</summary>
    public MapSpecialTrigger[] GetPackages() =>
        [.. workshopTriggers.Concat(packages.Select(package => package.Load(this))).DistinctBy(static package => package.name)];

    /// <summary>One of the battle maps, the same for all players of the match.</summary>
    public int GetRandomMapId(long matchId)
    {
        MapData[] battleMaps = [.. AllMaps().Where(IsBattleMap)];
        return matchId > 0 ? battleMaps[matchId % battleMaps.Length].id : Engine.current.random.Pick(battleMaps).id;
    }

    /// <summary>Whether players may meet there; -1 for any map.</summary>
    public bool IsForMatches(int mapId) => mapId == -1 || AllMaps().Any(map => map.id == mapId && IsBattleMap(map));

    bool IsBattleMap(MapData map) => !Array.Exists(specialMaps, special => special.path == map.path);

    /// <summary>Battle maps first, then those of the workshop that are no copies.</summary>
    public MapData[] GetMaps() => [.. AllMaps().Concat(workshopMaps).DistinctBy(static map => map.name)];

    public int[] GetMapIds() => [.. AllMaps().Select(map => map.id)];

    public void AddMap(MapData map) => workshopMaps.Add(map);

    public void AddMapSpecialTrigger(MapSpecialTrigger package) => workshopTriggers.Add(package);

    public float3 GetCellSize() => new(cellSize, 0f, cellSize);

    /// <summary>The middle of the cell.</summary>
    public float3 CellToWorld(int3 cell) => new(cell.x * cellSize + cellSize * 0.5f, 0f, cell.y * cellSize + cellSize * 0.5f);

    /// <summary>The lower left corner of the cell. What lies in a placed package counts from there.</summary>
    public float3 CellToCorner(int3 cell) => new(cell.x * cellSize, 0f, cell.y * cellSize);

    /// <summary>The cell that contains the point.</summary>
    public int3 WorldToCell(float3 position) => new((int)MathF.Floor(position.x / cellSize), (int)MathF.Floor(position.z / cellSize), 0);

    /// <summary>The map's depth lies in the y extent.</summary>
    public Hollin.Bounds GetMapBounds(MapData mapData) => new(float3.zero, new float3(mapData.size.x * cellSize * 0.5f, mapData.size.y * cellSize * 0.5f, 0f));

    public Hollin.Bounds GetCurrentMapBounds() => GetMapBounds(mapEntity.Read<MapId>().data);

    public int2 GetCurrentMapSize() => mapEntity.Read<MapId>().data.size;

    /// <summary>What is wrong with maps that cannot be read; the others can be played all the same.</summary>
    public string GetMapFaults()
    {
        _ = AllMaps().Count();
        return string.Join('\n', mapFaults);
    }

    MapData? FindAuthored(string name) =>
        maps.Concat(specialMaps).Where(map => map.path?.EndsWith($"/{name}", StringComparison.Ordinal) == true).Select(Read).FirstOrDefault();

    // PERF: one after the other, until the wanted one is found. As the first things that a program reads, all of them take 100 ms.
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

/// <summary>How the maps of a palette are drawn.</summary>
public struct MapViewSourceItem
{
    public PaletteType paletteType;
    public AssetRef<Tessform> mapViewSource;
}
