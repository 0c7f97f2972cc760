using Hollin;
using Hollin.Screens;
using Orrery.Gameplay.Features.Gameplay.Core.Units.Components;
using Orrery.UI;
using UnitTypeComponent = Orrery.Gameplay.Features.Gameplay.Core.Units.Components.UnitType;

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
    bool beginPlace, placeRemove;

    public BuildingsComponent() : base(Texts.WorkshopBuildings, "Castle")
    {
        Height = Length.Fill;
        Add(list);
        Add(new Label(Texts.WorkshopOutsideOfZones, Theme.Note) { Width = Length.Fill });
        Add(players);
    }

    protected override void OnMapShown()
    {
        var headers = CardPictures.units.configHeaders;
        buildings = [.. headers.Select(static header => (UnitType)header.Read<UnitTypeComponent>().unitType)];
        list.RemoveAll();
        list.Add(new ScrollView(choices = new Choices(3, headers.Select(static header => ItemOf(header)))) { Width = Length.Fill, Height = Length.Fill });
    }

    static Choice ItemOf(Loam.ECS.DataConfig header)
    {
        var item = new Choice(Color.Hex("2A5868"), header.Read<UnitCaption>().caption) { Height = 130, Tip = header.Read<UnitCaption>().caption };
        var picture = new Image { Width = 84, Height = 80, Fit = ImageFit.Contain };
        item.Insert(0, picture);
        ShowPicture(picture, header.Read<UnitTypeComponent>().unitType).Forget();
        return item;
    }

    static async Task ShowPicture(Image image, UnitType type) => image.Picture = await CardPictures.Load(type, 0, side: 1);

    public override void StartPlace(int3 cell)
    {
        beginPlace = true;
        placeRemove = !ListAt(cell).Exists(unit => unit.position == cell);
    }

    public override void Place(int3 cell)
    {
        if (!beginPlace)
            return;
        var (zone, units) = (map.GetZone(cell), ListAt(cell));
        bool isTaken = units.Exists(unit => unit.position == cell);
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

    List<MapData.Unit> ListAt(int3 cell) => map.GetZone(cell)?.units ?? map.units;

    void Add(int3 cell, MapData.Zone? zone)
    {
        var unit = zone == null ? map.AddUnit() : map.AddUnit(zone);
        (unit.position, unit.unitType, unit.owner) = (cell, buildings[choices!.selected], zone?.owner ?? (Player)players.selected);
        // Buildings have no mana in them unless somebody says so; -1 takes what their kind has.
        if (unit.unitType is 1 or (>= 1001 and <= 1009))
            unit.resourceValue = -1;
        if (BuildingRules.ValidateMainBases(map, unit) && !ListAt(cell).Contains(unit))
            PopupHintScreen.Show(Texts.WorkshopBaseNeedsOwner, null);
    }
}
