namespace Orrery.Gameplay;

/// <summary>
/// Creates the map's entities before the first tick. Their order and that of the random numbers only depend on the map, so all peers start with the same
/// state.
/// </summary>
public sealed class MapLoadSystem : SystemBase, ILoadableSystem, ILoadableSync
{
    MapsFeature maps = null!;
    UnitsFeature units = null!;
    PlayersFeature players = null!;
    HashSet<Player> absent = [];

    public void Load(Action onComplete)
    {
        maps = this.GetFeature<MapsFeature>()!;
        units = this.GetFeature<UnitsFeature>()!;
        players = this.GetFeature<PlayersFeature>()!;
        LoadMap(onComplete).Forget(world.FailLoading);
    }

    async Task LoadMap(Action onComplete)
    {
        var state = world.GetState<OrreryState>();
        await Engine.current.frame.WaitUntil(() => state.matchingParameters != null || !world.isActive);
        if (!world.isActive)
            return;
        var match = state.matchingParameters!.Match;
        world.SetSeed(SeedOf(match.MatchId));
        var map = FindMap(match, state.customMapName);
        absent = FindAbsent(match, map, state.customMapName);
        await maps.LoadView(map);
        if (!world.isActive)
            return;

        var entity = world.AddEntity("Map");
        entity.Set(new IsMap());
        entity.Set(new MapId { data = map });
        foreach (var drop in map.dropZones)
            CreateDropZone(drop);
        foreach (var unit in map.units.Where(unit => IsOn(map, unit) && !absent.Contains(unit.owner)))
            await LoadUnit(map, unit, Entity.Empty);
        foreach (var zone in map.zones.Where(zone => !absent.Contains(zone.owner)))
            await CreateZone(zone, map);
        foreach (var mist in map.mistZones)
            CreateMistZone(mist);
        maps.mapEntity = entity;
        // While the world is loading, the view is created immediately. The navigation graphs below are built from it.
        entity.InstantiateView(maps.mapViewSourceId);
        var navigation = this.GetFeature<PathfindingFeature>()!;
        navigation.BuildGraphs();
        maps.mapWarnings = MapCheck.Find(map, maps, units, navigation);
        foreach (string fault in maps.mapWarnings)
            Log.Warning($"The map \"{map.name}\": {fault}");
        entity.Set(new MapInitialization(), ComponentLifetime.NotifyAllSystems);
        maps.onMapLoaded?.Execute();
        onComplete();
    }

    /// <summary>Single precision is intended, since all peers calculate the seed from the match id in this way.</summary>
    internal static uint SeedOf(long matchId)
    {
        float value = math.max(MathF.Abs((float)matchId), 1f);
        return value >= 4294967296f ? uint.MaxValue : (uint)value;
    }

    MapData FindMap(Cindermoor.Interop.MatchInfo match, string? customName)
    {
        int mapId = match.MapId == -1 && customName == null ? maps.GetRandomMapId(match.MatchId) : match.MapId;
        var map = mapId == -1 ? maps.GetMapDataByName(customName!) : maps.GetMapDataById(mapId);
        if (map != null)
            return map;
        string text =
            mapId == -1
                ? $"There is no map called \"{customName}\"."
                : $"There is no map with the id {mapId}. Known ids: {string.Join(", ", maps.GetMapIds())}.";
        // The missing map may be one that can't be read.
        throw new BattleLoadException($"{text} {maps.GetMapFaults()}".TrimEnd());
    }

    /// <summary>Returns the players who have a main base on the map but aren't in the match. None of their units and buildings are created.</summary>
    static HashSet<Player> FindAbsent(Cindermoor.Interop.MatchInfo match, MapData map, string? customName)
    {
        var present = match
            .Players.Where(static player => player.Slot != Cindermoor.Interop.MatchPlayerSlot.Spectator)
            .Select(static player => (Player)player.Slot)
            .ToHashSet();
        // For test battles and lessons, the match contains only one player, but the units of all players are created.
        if (present.Count < 2 && customName != null)
            return [];
        return [.. map.allUnits.Where(IsMainBase).Select(static hall => hall.owner).Where(owner => owner > Player.Player2 && !present.Contains(owner))];
    }

    void CreateDropZone(MapData.DropZone drop)
    {
        var entity = world.AddEntity("DropZone");
        entity.SetPosition(maps.CellToWorld(drop.position));
        entity.Set(new IsDropZone());
        entity.Set(new DropZoneTimer { value = world.GetRandomRange(drop.fromToTime.x, drop.fromToTime.y) });
        entity.Set(
            new DropZoneData
            {
                range = drop.range,
                fromToTime = drop.fromToTime,
                fromToValue = drop.fromToValue,
            }
        );
    }

    async Task CreateZone(MapData.Zone zone, MapData map)
    {
        var entity = world.AddEntity("Zone");
        entity.Set(new IsZone());
        entity.Set(new ZoneMapData { data = zone, zoneBounds = [.. ZoneBoundsUtils.ZonePointsToWorldBounds(zone.points, maps)] });
        entity.Set(new InitOwner { player = zone.owner });
        foreach (var unit in zone.units.Where(unit => IsOn(map, unit)))
            await LoadUnit(map, unit, entity);
        bool hasMainBase = zone.units.Any(IsMainBase) || map.units.Any(unit => IsMainBase(unit) && zone.points.Contains(unit.position));
        entity.Set(new ZoneInitialization { hasMainBase = hasMainBase }, ComponentLifetime.NotifyAllSystems);
    }

    void CreateMistZone(MapData.MistZone mist)
    {
        var entity = world.AddEntity("MistZone");
        entity.Set(new IsMistZone());
        entity.Set(new MistZoneMapData { data = mist, mistBounds = [.. ZoneBoundsUtils.ZonePointsToWorldBounds(mist.points, maps)] });
        entity.Set(new MistZoneInitialization(), ComponentLifetime.NotifyAllSystems);
    }

    async Task LoadUnit(MapData map, MapData.Unit unit, Entity zone)
    {
        UnitType type = unit.unitType;
        if (type == UnitType.BuildingDestroyed && unit.resourceValue != 0)
            type = UnitType.BuildingDestroyedMine;
        if (units.GetDataConfigHeader(type) is not { } header)
        {
            // A workshop map may be older than the game, and contain units that no longer exist. MapCheck reports them.
            if (MapsFeature.workshopMaps.Contains(map))
                return;
            throw new BattleLoadException($"The map places a unit of type {type.id} on cell {unit.position}, and there is no such unit.");
        }

        var owner = players.GetPlayerEntityByPlayer(unit.owner);
        var position = maps.CellToWorld(unit.position) + new float3(unit.offset.x, 0f, unit.offset.y) * maps.cellSize;
        var entity = world.AddEntity("Unit");
        entity.SetPosition(position);
        if (header.Read<UnitTypeComponent>().unitGroup != UnitGroupType.Building)
            entity.SetRotation(TowardsMiddle(position));
        if (zone.IsAlive())
        {
            entity.Set(new IsZoneObject { zone = zone });
            entity.Set(new InitOwner { player = unit.owner });
        }
        entity.Set(new IsUnitCatchable());
        entity.Set(new IsInitialUnit());
        if (unit.resourceValue != 0)
            entity.Set(new PointResourceValue { value = unit.resourceValue });
        if (unit.buildingOnce)
            entity.Set(new IsBuildingOnce());
        header.Apply(in entity, overrideIfExist: true);
        if (type == UnitType.MainBase)
        {
            owner.Set(new PlayerMainBase { entity = entity });
            owner.Set(new PlayerRotation { scaleFactor = position.x > 0f ? -1f : 1f });
        }
        UnitUtils.CreateUnit(in entity, await units.LoadDataConfig(header), in owner);
    }

    // Idle units face the other side of the map.
    static quaternion TowardsMiddle(float3 position) => quaternion.LookRotation(position.x > 0f ? -float3.right : float3.right, float3.up);

    // No path leads to units outside the map, so they aren't created.
    static bool IsOn(MapData map, MapData.Unit unit) => map.GetBounds(TileMapBorder.None).Contains(unit.position);

    static bool IsMainBase(MapData.Unit unit) => unit.unitType == UnitType.MainBase;
}

public sealed class MapInitializationSystem : SystemBase, ISystemFilter
{
    public Filter CreateFilter() => Filter.Create("Filter-MapInitializationSystem").With<MapInitialization>().Push();

    public void AdvanceTick(in Entity map, in float deltaTime) => map.Set(new MapInitializationComplete(), ComponentLifetime.NotifyAllSystems);
}
