using Hollin;
using Hollin.Screens;
using Orrery.Gameplay;
using Orrery.UI;

namespace Orrery.Workshop;

/// <summary>
/// Places buildings and fighters. In a zone they belong to its owner, outside to the chosen player. A stroke that begins on a
/// unit takes away. The map's other sides get the same, each for its own player.
/// </summary>
sealed class BuildingsComponent : MapTool
{
    readonly Part list = new() { Width = Length.Fill, Height = Length.Fill };
    readonly Choices players = Choices.OfPlayers(columns: 5, Player.Player1);
    readonly SidesChoice sides = new();
    UnitType[] buildings = [];
    Choices? choices;
    bool beginPlace,
        placeRemove;
    MapData.Zone? prevZone;

    public BuildingsComponent()
        : base(Texts.WorkshopBuildings, "Castle")
    {
        Height = Length.Fill;
        Add(list);
        Add(new Label(Texts.WorkshopBuildingsHelp, Theme.Note) { Width = Length.Fill });
        Add(new Label(Texts.WorkshopOutsideOfZones, Theme.Note) { Width = Length.Fill });
        Add(players);
        Add(sides);
    }

    // What will stand there is seen inside.
    public override Color markColor => Color.clear;

    protected override void OnMapShown()
    {
        // A map is made of buildings; fighters are for lessons.
        Loam.ECS.DataConfig[] headers =
        [
            .. CardPictures.units.configHeaders.OrderBy(static header => header.Read<UnitTypeComponent>().unitGroup != UnitGroupType.Building),
        ];
        buildings = [.. headers.Select(static header => (UnitType)header.Read<UnitTypeComponent>().unitType)];
        list.RemoveAll();
        // Room for the scroll bar.
        choices = new Choices(3, headers.Select(static header => ItemOf(header))) { Padding = new Edges(0, 0, 14, 0) };
        list.Add(new ScrollView(choices) { Width = Length.Fill, Height = Length.Fill });
    }

    static Choice ItemOf(Loam.ECS.DataConfig header)
    {
        var item = new Choice(Color.Hex("2A5868"), header.Read<UnitCaption>().caption)
        {
            Width = 102,
            Height = 130,
            Padding = new Edges(3, 8),
            Tip = header.Read<UnitDescription>().text,
        };
        var picture = new Image
        {
            Width = 84,
            Height = 80,
            Fit = ImageFit.Contain,
        };
        item.Insert(0, picture);
        ShowPicture(picture, header.Read<UnitTypeComponent>().unitType).Forget();
        return item;
    }

    static async Task ShowPicture(Image image, UnitType type) => image.Picture = await CardPictures.Load(type, 0, side: 1);

    UnitType selected => buildings[choices!.selected];

    public override void PaintMarks(IPainter painter)
    {
        foreach (var cell in prevZone?.points ?? [])
            painter.Fill(stage.ToScreen(new CellBox(cell, int3.one)), Theme.Amber.WithAlpha(0.3f));
        PaintTaken(painter);
        foreach (var unit in map.allUnits)
            PaintReach(painter, unit);
    }

    // Where nobody can walk or build.
    void PaintTaken(IPainter painter)
    {
        painter.BeginGroup(0.18f);
        foreach (var cell in map.GetBounds(TileMapBorder.None).cells)
            if (stage.IsBlocked(cell))
                painter.Fill(stage.ToScreen(new CellBox(cell, int3.one)), Theme.Warning);
        painter.Restore();
        foreach (var unit in map.allUnits)
            if (ConfigOf(unit) is { } config)
                GroundMarks.Disc(painter, AreaOf(unit, config.Read<UnitRadius>().value), Theme.Warning.WithAlpha(0.12f), Theme.Warning.WithAlpha(0.7f));
    }

    void PaintReach(IPainter painter, MapData.Unit unit)
    {
        if (ConfigOf(unit) is not { } config)
            return;
        foreach (float range in (ReadOnlySpan<float>)[config.Read<UnitFireRange>().value, config.Read<UnitFireMinRange>().value])
            if (range > 0f)
                GroundMarks.Ring(painter, AreaOf(unit, range), Theme.Side[(int)unit.owner]);
    }

    Rect AreaOf(MapData.Unit unit, float radius) => stage.ToScreen(stage.MiddleOf(unit), new float2(radius, radius));

    static Loam.ECS.DataConfig? ConfigOf(MapData.Unit unit)
    {
        var type = MapStage.LookOf(unit);
        return CardPictures.units.GetDataConfigHeader(type) == null ? null : CardPictures.units.GetLoadedDataConfig(type, ensureLoad: true);
    }

    public override void OnChosen() => sides.Follow(screen);

    public override CellBox[] ImagesOf(CellBox block) => sides.selected.ImagesOf(block, map);

    public override void AddTags()
    {
        foreach (var unit in map.units)
            AddTag(null, unit);
        foreach (var zone in map.zones)
        foreach (var unit in zone.units)
            AddTag(zone, unit);
    }

    void AddTag(MapData.Zone? zone, MapData.Unit unit) =>
        screen.AddTag(
            stage.MiddleOf(unit),
            unit.owner,
            unit.resourceValue > 0 ? $"{unit.resourceValue}" : "",
            () => ScreenStack.current.Show<WorkshopBuildingScreen>(dialog => dialog.OnParametersPass(map, zone, unit, screen.OnMapChanged, sides.selected))
        );

    public override void OnPointed(int3? cell)
    {
        var zone = cell is { } at ? map.GetZone(at) : null;
        if (cell is { } free && !beginPlace && !IsTaken(free))
            stage.ShowPreview(selected, PlacesOf(free));
        else
            stage.HidePreview();
        if (zone == prevZone)
            return;
        prevZone = zone;
        screen.ShowMarks();
    }

    public override void StartPlace(int3 cell)
    {
        beginPlace = true;
        placeRemove = !IsTaken(cell);
        stage.HidePreview();
    }

    public override void Place(int3 cell)
    {
        if (!beginPlace)
            return;
        if (IsTaken(cell) == placeRemove)
            return;
        if (placeRemove)
            AddAll(cell);
        else
            foreach (var unit in ListAt(cell).FindAll(unit => unit.position == cell))
                sides.selected.Remove(unit, map);
        map.SetDirty();
        screen.OnBuildingsChanged();
    }

    public override void EndPlace() => beginPlace = false;

    bool IsTaken(int3 cell) => ListAt(cell).Exists(unit => unit.position == cell);

    List<MapData.Unit> ListAt(int3 cell) => map.GetZone(cell)?.units ?? map.units;

    /// <summary>Where a press puts a unit, and for whom: the pointer's cell, then its images.</summary>
    (int3 cell, Player owner)[] PlacesOf(int3 cell)
    {
        var owner = map.GetZone(cell)?.owner ?? (Player)players.selected;
        return
        [
            .. ImagesOf(new CellBox(cell, int3.one))
                .Select((image, side) => (image.position, map.GetZone(image.position)?.owner ?? sides.selected.OwnerOn(side, owner, map)))
                .DistinctBy(static place => place.position),
        ];
    }

    void AddAll(int3 cell)
    {
        bool isHomeless = false;
        // The pointer's own comes last: where two halls are one too many, it stays.
        foreach (var (place, owner) in PlacesOf(cell).Reverse())
            if (!IsTaken(place))
                isHomeless |= !Add(place, owner);
        if (isHomeless)
            PopupHintScreen.Show(Texts.WorkshopBaseNeedsOwner, null);
    }

    /// <returns>False for a hall that may not stand there.</returns>
    bool Add(int3 cell, Player owner)
    {
        var unit = map.GetZone(cell) is { } zone ? map.AddUnit(zone) : map.AddUnit();
        (unit.position, unit.unitType, unit.owner) = (cell, selected, owner);
        // Buildings have no mana in them unless somebody says so; -1 takes what their kind has.
        if (unit.unitType is 1 or (>= 1001 and <= 1009))
            unit.resourceValue = -1;
        return !BuildingRules.ValidateMainBases(map, unit) || ListAt(cell).Contains(unit);
    }
}
