using Hollin;
using Hollin.Screens;
using Orrery.Gameplay;
using Orrery.UI;

namespace Orrery.Workshop;

/// <summary>
/// Places buildings and fighters. In a zone they belong to its owner, outside to the chosen player. A stroke that begins on a
/// unit takes away.
/// </summary>
sealed class BuildingsComponent : MapTool
{
    readonly Part list = new() { Width = Length.Fill, Height = Length.Fill };
    readonly Choices players = Choices.OfPlayers(columns: 5, Player.Player1);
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
    }

    protected override void OnMapShown()
    {
        // A map is made of buildings; fighters are for lessons.
        Loam.ECS.DataConfig[] headers =
        [
            .. CardPictures.units.configHeaders.OrderBy(static header => header.Read<UnitTypeComponent>().unitGroup != UnitGroupType.Building),
        ];
        buildings = [.. headers.Select(static header => (UnitType)header.Read<UnitTypeComponent>().unitType)];
        list.RemoveAll();
        // Room for the frame of the chosen one, and for the scroll bar.
        choices = new Choices(3, headers.Select(static header => ItemOf(header))) { Padding = new Edges(6, 6, 14, 6) };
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

    // What will stand there is seen inside.
    public override void PaintMark(IPainter painter, Rect area) => PaintFrame(painter, area);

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
            () => ScreenStack.current.Show<WorkshopBuildingScreen>(dialog => dialog.OnParametersPass(map, zone, unit, screen.OnMapChanged))
        );

    public override void OnPointed(int3? cell)
    {
        var zone = cell is { } at ? map.GetZone(at) : null;
        if (cell is { } free && !beginPlace && !IsTaken(free))
            stage.ShowPreview(selected, free, zone?.owner ?? (Player)players.selected);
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
        var (zone, units) = (map.GetZone(cell), ListAt(cell));
        bool isTaken = IsTaken(cell);
        if (isTaken == placeRemove)
            return;
        if (isTaken)
            units.RemoveAll(unit => unit.position == cell);
        else
            Add(cell, zone);
        map.SetDirty();
        screen.OnBuildingsChanged();
    }

    public override void EndPlace() => beginPlace = false;

    bool IsTaken(int3 cell) => ListAt(cell).Exists(unit => unit.position == cell);

    List<MapData.Unit> ListAt(int3 cell) => map.GetZone(cell)?.units ?? map.units;

    void Add(int3 cell, MapData.Zone? zone)
    {
        var unit = zone == null ? map.AddUnit() : map.AddUnit(zone);
        (unit.position, unit.unitType, unit.owner) = (cell, selected, zone?.owner ?? (Player)players.selected);
        // Buildings have no mana in them unless somebody says so; -1 takes what their kind has.
        if (unit.unitType is 1 or (>= 1001 and <= 1009))
            unit.resourceValue = -1;
        if (BuildingRules.ValidateMainBases(map, unit) && !ListAt(cell).Contains(unit))
            PopupHintScreen.Show(Texts.WorkshopBaseNeedsOwner, null);
    }
}
