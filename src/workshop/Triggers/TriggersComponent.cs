using Hollin;
using Hollin.Screens;
using Orrery.UI;

namespace Orrery.Workshop;

/// <summary>What happens on the map: triggers in folders, and the places that they speak of. A press on the map makes or moves a place.</summary>
sealed class TriggersComponent : MapTool
{
    // World units from the middle to the edges.
    const int newSize = 5;

    readonly Column list = new() { Width = Length.Fill, Gap = 8 };
    ulong currentDirectory;
    MapData.Location? selectedLocation;

    public TriggersComponent() : base(Texts.WorkshopTriggers, "SourceBranch")
    {
        Height = Length.Fill;
        Add(new ScrollView(list) { Width = Length.Fill, Height = Length.Fill });
        Add(new Row
        {
            Gap = 10,
            Children =
            [
                new Button(Texts.WorkshopTrigger, "Plus") { Pressed = AddTrigger },
                new Button(icon: "FolderPlus") { Tip = Texts.WorkshopFolder, Pressed = () => { map.AddTriggerDirectory(currentDirectory); Change(); } },
            ],
        });
        Add(new Label(Texts.WorkshopPlacesHelp, Theme.Note) { Width = Length.Fill });
    }

    protected override void OnMapShown() => UpdateList();

    // It stands at the end of a list that may be long, so it opens at once.
    void AddTrigger()
    {
        var added = map.AddTrigger(currentDirectory);
        Change();
        Open(added);
    }

    void Open(MapData.Trigger trigger) => ScreenStack.current.Show<WorkshopTriggersScreen>(dialog => dialog.OnParametersPass(map, trigger, Reload));

    void Change()
    {
        map.SetDirty();
        Reload();
    }

    void Reload()
    {
        UpdateList();
        screen.OnBuildingsChanged();
    }

    void UpdateList()
    {
        list.RemoveAll();
        if (map.GetDirectory(currentDirectory) is { } current)
            list.Add(Entry("[PARENT]", "ArrowUp", () => GoTo(current.parentDirectory)));
        else
            currentDirectory = 0;
        foreach (var folder in map.GetTriggerDirectories(currentDirectory))
        {
            var entry = Entry(folder.name, "Folder", () => GoTo(folder.id));
            list.Add(new Row { Width = Length.Fill, Gap = 6, Children = [entry, new Button(icon: "Pencil") { Pressed = () => ScreenStack.current.Show<WorkshopTriggersDirectoryScreen>(dialog => dialog.OnParametersPass(map, folder, Reload)) }] });
        }
        foreach (var trigger in map.GetTriggers(currentDirectory))
            list.Add(Entry(trigger.name, "FlashOutline", () => Open(trigger)));
    }

    void GoTo(ulong directory)
    {
        currentDirectory = directory;
        UpdateList();
    }

    static Button Entry(string name, string icon, Action open) => new(name, icon) { Width = Length.Fill, Align = Hollin.Screens.Place.Left, TextStyle = Theme.Body, MinHeight = 58, Pressed = open };

    public override void StartPlace(int3 cell)
    {
        var at = stage.grid.layoutGrid.CellCenterToWorld(cell);
        selectedLocation = map.locations.Find(one => math.abs(one.position.x - at.x) <= one.size.x && math.abs(one.position.z - at.z) <= one.size.z);
        if (selectedLocation != null)
            return;
        selectedLocation = map.AddLocation();
        selectedLocation.size = new int3(newSize, 0, newSize);
    }

    public override void Place(int3 cell)
    {
        if (selectedLocation == null)
            return;
        selectedLocation.position = stage.grid.layoutGrid.CellCenterToWorld(cell);
        screen.ShowMarks();
    }

    public override void EndPlace()
    {
        if (selectedLocation == null)
            return;
        selectedLocation = null;
        Change();
    }
}

/// <summary>A folder of triggers.</summary>
sealed class WorkshopTriggersDirectoryScreen() : ObjectScreen(Texts.WorkshopFolder)
{
    public void OnParametersPass(MapData map, MapData.TriggerDirectory folder, Action onChanged)
    {
        this.onChanged = () =>
        {
            map.SetDirty();
            onChanged();
        };
        AddLine(Texts.WorkshopName, folder.name, text => folder.name = text.Length > 0 ? text : $"Trigger Directory {folder.id}");
        AddLine(Texts.WorkshopDescription, folder.description, text => folder.description = text);
        bool isEmpty = map.GetTriggers(folder.id).Count == 0 && map.GetTriggerDirectories(folder.id).Count == 0;
        AddRemoval(() => map.RemoveTriggerDirectory(folder, destroySelf: true), isEmpty ? null : Texts.WorkshopRemoveFolder);
    }
}

/// <summary>A named rectangle on the map.</summary>
sealed class WorkshopLocationsScreen() : ObjectScreen(Texts.WorkshopPlace)
{
    public void OnParametersPass(MapData map, MapData.Location location, Action onChanged)
    {
        this.onChanged = onChanged;
        AddLine(Texts.WorkshopName, location.name, text => location.name = text.Length > 0 ? text : $"Location {location.id}");
        AddLine(Texts.WorkshopDescription, location.description, text => location.description = text);
        AddNumber(Texts.WorkshopHalfWidth, location.size.x, value => location.size.x = (int)value);
        AddNumber(Texts.WorkshopHalfDepth, location.size.z, value => location.size.z = (int)value);
        AddNumber(Texts.WorkshopPlaceX, location.position.x, value => location.position.x = value, float.MinValue);
        AddNumber(Texts.WorkshopPlaceY, location.position.z, value => location.position.z = value, float.MinValue);
        AddRemoval(() => map.RemoveLocation(location));
    }
}
