using Hollin.Screens;
using Orrery.App;
using Orrery.Gameplay;
using Orrery.UI;

namespace Orrery.Workshop;

/// <summary>All maps and packages of triggers, in folders.</summary>
public sealed class WorkshopChooserScreen : PopupWindow
{
    readonly Column directories = new() { Width = 320, Gap = 10 };
    readonly Column list = new() { Width = Length.Fill, Gap = 8 };
    readonly Button open = new(Texts.WorkshopOpen) { Style = ButtonStyle.Main, Width = 300 },
        remove = new(Texts.WorkshopRemove, "Delete");
    string currentDirectory = "";
    MapData? selectedMap;
    MapData[] maps = [];

    public WorkshopChooserScreen()
        : base(width: 1300)
    {
        content.Add(
            new Row
            {
                Width = Length.Fill,
                Height = 640,
                Gap = 24,
                Align = Place.TopLeft,
                Children = [directories, new ScrollView(list) { Width = Length.Fill, Height = Length.Fill }],
            }
        );
        content.Add(new Row { Gap = 20, Children = [new Button(Texts.WorkshopNewMap, "Plus") { Pressed = AddNew }, remove, open] });
        open.Pressed = () => Open(selectedMap!);
        remove.Pressed = AskToRemove;
    }

    protected override void OnShowBegin()
    {
        background.SetTitle(Texts.WorkshopTitle, "");
        ShowMaps("");
    }

    void ShowMaps(string directory)
    {
        var feature = FeaturesLocator.Get<MapsFeature>();
        maps = [.. feature.GetMaps().Concat(feature.GetPackages())];
        ShowDirectory(directory);
    }

    void ShowDirectory(string directory)
    {
        (currentDirectory, selectedMap) = (directory, null);
        directories.RemoveAll();
        if (directory.Length > 0)
            AddDirectory("[ UP ]", directory.Contains('/') ? directory[..directory.LastIndexOf('/')] : "");
        int depth = directory.Length == 0 ? 0 : directory.Length + 1;
        foreach (
            string below in maps.Select(static map => map.directory)
                .Where(IsBelow)
                .Select(path => path[..(path.IndexOf('/', depth) is >= 0 and var end ? end : path.Length)])
                .Distinct()
        )
            AddDirectory(below[depth..], below);
        // Without folders the maps take their place.
        directories.IsShown = directories.Children.Count > 0;
        list.RemoveAll();
        var group = new ToggleGroup { AllowsNone = true };
        foreach (var map in maps.Where(map => map.directory == currentDirectory))
            list.Add(
                new Toggle(SavedMaps.Has(map) ? Texts.WorkshopYours.With($"#{map.id} {map.name}") : $"#{map.id} {map.name}")
                {
                    Group = group,
                    Width = Length.Fill,
                    Changed = isOn => Select(isOn ? map : null),
                }
            );
        Select(null);
    }

    bool IsBelow(string path) =>
        path != currentDirectory && (currentDirectory.Length == 0 || path.StartsWith(currentDirectory + "/", StringComparison.Ordinal));

    void AddDirectory(string name, string path) =>
        directories.Add(
            new Button(name, "Folder")
            {
                Width = Length.Fill,
                Align = Place.Left,
                Pressed = () => ShowDirectory(path),
            }
        );

    void Select(MapData? map)
    {
        selectedMap = map;
        open.IsInteractable = map != null;
        remove.IsInteractable = map != null && SavedMaps.Has(map);
    }

    void AskToRemove()
    {
        var map = selectedMap!;
        bool isCopy = FeaturesLocator.Get<MapsFeature>().IsAuthored(map.name);
        Loss.Ask(
            Texts.WorkshopRemoveQuestion,
            isCopy ? Texts.WorkshopRemoveCopy : Texts.WorkshopRemoveMap,
            () =>
            {
                SavedMaps.Remove(map);
                ShowMaps(currentDirectory);
            }
        );
    }

    static void AddNew() => ScreenStack.current.Show<WorkshopAddNewScreen>();

    static void Open(MapData map) => WorkshopScreen.Open(map.name, map.GetMapType());
}
