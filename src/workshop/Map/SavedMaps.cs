using System.Runtime.CompilerServices;
using System.Text.Json;
using System.Text.Json.Nodes;
using System.Text.Json.Serialization;
using System.Text.Json.Serialization.Metadata;
using Hollin;
using Orrery.Gameplay;

namespace Orrery.Workshop;

/// <summary>
/// Keeps what has been made or changed in the workshop over the end of the game, a file for each map. Maps of friends can be copied
/// into the same folder: each stays in the file that it came in, so no map is ever saved over another one.
/// </summary>
static class SavedMaps
{
    const string folder = "workshop/",
        ending = ".json",
        knownFiles = "workshop.files";

    // The game's own maps have lower numbers.
    const int firstNumber = 10_000;

    static readonly JsonSerializerOptions format = new()
    {
        IncludeFields = true,
        IgnoreReadOnlyFields = true,
        IgnoreReadOnlyProperties = true,
        RespectNullableAnnotations = true,
        Converters = { new JsonStringEnumConverter() },
        TypeInfoResolver = new DefaultJsonTypeInfoResolver { Modifiers = { NameKinds, LeaveOutPictures } },
    };

    static readonly ConditionalWeakTable<MapData, Place> places = [];

    /// <summary>Ends with the last change that <see cref="Keep"/> has been given.</summary>
    static Task<bool> keeping = Task.FromResult(true);

    static IEnumerable<MapData> all => MapsFeature.workshopMaps.Concat(MapsFeature.workshopTriggers);

    public static int count => all.Count();

    /// <summary>Brings back what was saved, and whatever has been copied into the folder since the last time.</summary>
    /// <returns>False while a file may still be on its way there.</returns>
    public static bool Load()
    {
        SaveRest();
        bool isWhole = true;
        var opened = all.Select(FileOf).ToHashSet();
        bool isFirstTime = !Engine.current.preferences.Has(knownFiles);
        string[] known = Engine.current.preferences.GetString(knownFiles).Split('\n');
        var newcomers = new List<MapData>();
        // Who comes to one of the same name gets another one, and that should be the friend's map, or the copy with the longer file name.
        foreach (
            string file in Engine
                .current.data.List(folder)
                .Where(file => !opened.Contains(file))
                .OrderBy(file => !known.Contains(file))
                .ThenBy(static file => file.Length)
        )
            if (file.EndsWith(ending, StringComparison.OrdinalIgnoreCase) && Read(file, ref isWhole) is { } map)
            {
                var place = places.GetValue(map, _ => new Place(file));
                // Two of one name would be taken for each other.
                place.isKnown = known.Contains(file) && !all.Any(one => one.GetMapType() == map.GetMapType() && (one.name == map.name || one.id == map.id));
                if (place.isKnown)
                    Add(map);
                else
                    newcomers.Add(map);
            }
        // They may lead to one that is still on its way.
        if (!isWhole)
            return false;
        foreach (var friend in ByFriend(newcomers))
            Welcome(friend, mayBeOwn: isFirstTime);
        Remember();
        return true;
    }

    /// <summary>All of them or, when the disk refuses, none: they may lead to each other.</summary>
    /// <returns>False when it did, which the player reads. <see cref="SaveRest"/> tries again.</returns>
    public static bool Save(params IReadOnlyCollection<MapData> maps)
    {
        // Or an older state would take the place of this one.
        keeping.Wait();
        var files = maps.Select(static map => (places.GetValue(map, static map => new Place(FreeFile(map))).file, SerializeToBytes(map)));
        bool isSaved = Engine.current.data.Write([.. files]);
        foreach (var map in maps)
            if (places.TryGetValue(map, out var place))
                (place.isSaved, place.isKnown) = (isSaved, place.isKnown || isSaved);
        Remember();
        Engine.current.Quitting -= SaveRest;
        if (!all.All(IsSaved))
            Engine.current.Quitting += SaveRest;
        return isSaved;
    }

    /// <summary>Saves a change while its maker goes on: a busy disk takes seconds for it.</summary>
    /// <returns>False when the disk has refused it.</returns>
    public static Task<bool> Keep(MapData map)
    {
        // The first time its file also has to be known as the player's own.
        if (!places.TryGetValue(map, out var place) || !place.isKnown || !place.isSaved)
            return Task.FromResult(Save(map));
        var (data, bytes) = (Engine.current.data, SerializeToBytes(map));
        Engine.current.Quitting -= SaveRest;
        Engine.current.Quitting += SaveRest;
        return keeping = keeping.ContinueWith(
            _ => place.isSaved = data.Write(place.file, bytes),
            CancellationToken.None,
            TaskContinuationOptions.None,
            TaskScheduler.Default
        );
    }

    /// <summary>What the disk has refused so far.</summary>
    public static void SaveRest()
    {
        keeping.Wait();
        if (all.Where(static map => !IsSaved(map)).ToList() is { Count: > 0 } rest)
            Save(rest);
    }

    /// <summary>False only for what the disk has refused.</summary>
    public static bool IsSaved(MapData map) => !places.TryGetValue(map, out var place) || place.isSaved;

    public static bool AreSame(MapData.Trigger? one, MapData.Trigger? other) =>
        JsonSerializer.Serialize(one, format) == JsonSerializer.Serialize(other, format);

    /// <summary>Makes another map of it, before its maker tries something that he may regret.</summary>
    public static void Copy(MapData map, MapsFeature maps)
    {
        var copy = (Find(map) ?? map).Clone();
        (copy.name, copy.id, copy.directory) = (FreeName(map.name, maps.GetMaps().Concat(maps.GetPackages())), DrawNumber(), "");
        // One that begins itself anew still does.
        if (map.directory.Length == 0)
            Redirect(copy, new Dictionary<int, int> { [map.id] = copy.id });
        Add(copy);
        Save(copy);
    }

    public static bool Has(MapData map) => Find(map) is { } own && FileOf(own) != null;

    /// <summary>A copy of one of the game's own maps makes room for that one. Nothing goes that would be back with the next start.</summary>
    public static void Remove(MapData map)
    {
        if (Find(map) is not { } own)
            return;
        keeping.Wait();
        if (FileOf(own) is { } file && !Engine.current.data.Delete(file))
        {
            Engine.current.data.Tell($"{Path.Combine(Engine.current.data.folder ?? "", file)} could not be deleted. Make its folder writable, then try again.");
            return;
        }
        if (own is MapSpecialTrigger package)
            MapsFeature.workshopTriggers.Remove(package);
        else
            MapsFeature.workshopMaps.Remove(own);
    }

    /// <summary>Drawn, so that maps of friends have others.</summary>
    public static int DrawNumber()
    {
        int number;
        do number = Engine.current.random.Range(firstNumber, int.MaxValue);
        while (all.Any(map => map.id == number));
        return number;
    }

    /// <summary>Maps are found by their names.</summary>
    public static string FreeName(string wanted, IEnumerable<MapData> others)
    {
        var taken = others.Select(static map => map.name).ToHashSet();
        string name = string.IsNullOrWhiteSpace(wanted) ? "map" : wanted,
            start = name;
        // Copies of "arena 2" are no "arena 2 2".
        if (name.LastIndexOf(' ') is > 0 and var end && int.TryParse(name[end..], out _))
            start = name[..end];
        for (int number = 2; taken.Contains(name); number++)
            name = $"{start} {number}";
        return name;
    }

    static byte[] SerializeToBytes(MapData map) => JsonSerializer.SerializeToUtf8Bytes(map, map.GetType(), format);

    static string? FileOf(MapData map) => places.TryGetValue(map, out var place) ? place.file : null;

    // The game's own maps are listed in place of their copies.
    static MapData? Find(MapData map) => all.FirstOrDefault(one => IsNamesake(one, map));

    static bool IsNamesake(MapData one, MapData other) => one.name == other.name && one.GetMapType() == other.GetMapType();

    // Names may hold what no file's name can.
    static string FreeFile(MapData map)
    {
        string start = $"{folder}{(map is MapSpecialTrigger ? "package" : "map")}-{map.id}",
            file = start + ending;
        string[] taken = Engine.current.data.List(folder);
        for (int number = 2; taken.Contains(file, StringComparer.OrdinalIgnoreCase); number++)
            file = $"{start}-{number}{ending}";
        return file;
    }

    static void Remember()
    {
        string files = string.Join('\n', all.Where(static map => places.TryGetValue(map, out var place) && place.isKnown).Select(FileOf));
        var preferences = Engine.current.preferences;
        if (preferences.Has(knownFiles) && files == preferences.GetString(knownFiles))
            return;
        preferences.Set(knownFiles, files);
        // After a crash a friend's map could take the place of one's own.
        preferences.Save().Forget();
    }

    static void Add(MapData map)
    {
        if (map is MapSpecialTrigger package)
            MapsFeature.workshopTriggers.Add(package);
        else
            MapsFeature.workshopMaps.Add(map);
    }

    /// <summary>Two friends may have used the same numbers. Maps of one folder came together, and there the first ones of each number did.</summary>
    static IEnumerable<IEnumerable<MapData>> ByFriend(List<MapData> newcomers)
    {
        return newcomers.GroupBy(map => (FolderOf(map), newcomers.TakeWhile(one => one != map).Count(one => NumberIn(one) == NumberIn(map))));

        static string? FolderOf(MapData map) => Path.GetDirectoryName(FileOf(map));
        static (string?, MapData.MapType, int) NumberIn(MapData map) => (FolderOf(map), map.GetMapType(), map.id);
    }

    /// <summary>Gives a friend's maps names and numbers that no others have. Those that lead to each other still do.</summary>
    /// <param name="mayBeOwn">Nobody has kept a list yet of what is the player's own.</param>
    static void Welcome(IEnumerable<MapData> newcomers, bool mayBeOwn)
    {
        var renumbered = new Dictionary<int, int>();
        var changed = new HashSet<MapData>();
        foreach (var map in newcomers)
        {
            var (name, number) = (map.name, map.id);
            var others = all.Where(one => one.GetMapType() == map.GetMapType()).ToList();
            // What a friend has made of one of the game's own maps takes the place of neither that one nor the player's copy.
            bool isCopy = map.directory.Length > 0;
            map.name = FreeName(name, isCopy && !mayBeOwn ? others.Append(map) : others);
            if (others.Exists(one => one.id == number) || (isCopy && map.name != name))
                map.id = DrawNumber();
            if (map.name != name)
                map.directory = "";
            // Whoever leads to one of the game's own maps means that one.
            if (map is not MapSpecialTrigger && !isCopy)
                renumbered.Add(number, map.id);
            if ((map.name, map.id) != (name, number))
                changed.Add(map);
            Add(map);
        }
        foreach (var map in newcomers)
            if (Redirect(map, renumbered))
                changed.Add(map);
        foreach (var map in newcomers)
            if (!changed.Contains(map) && places.TryGetValue(map, out var place))
                place.isKnown = true;
        if (changed.Count > 0)
            Save(changed);
    }

    static bool Redirect(MapData map, Dictionary<int, int> renumbered)
    {
        bool isChanged = false;
        foreach (var run in MapCheck.TriggersOf(map).SelectMany(static trigger => trigger.actions ?? []).OfType<Gameplay.Actions.RunMap>())
            if (renumbered.TryGetValue(run.mapId, out int number) && number != run.mapId)
                (run.mapId, isChanged) = (number, true);
        return isChanged;
    }

    static MapData? Read(string file, ref bool isWhole)
    {
        if (Engine.current.data.Read(file) is not { } bytes)
            return null;
        try
        {
            var text = JsonNode.Parse(bytes, documentOptions: new JsonDocumentOptions { AllowDuplicateProperties = false });
            ForgetUnknown(text);
            bool isPackage = text is JsonObject members && members.ContainsKey(nameof(MapSpecialTrigger.triggerOverrides));
            var map = (isPackage ? text.Deserialize<MapSpecialTrigger>(format) : text.Deserialize<MapData>(format)) ?? throw new JsonException("It is empty.");
            if (SavedMapCheck.FindFault(map) is { } place)
                throw new JsonException("No map can have this value.", place, null, null);
            return map;
        }
        catch (Exception) when (Engine.current.data.IsFresh(file))
        {
            isWhole = false;
            return null;
        }
        catch (Exception e)
        {
            // Whatever is wrong with one map, the others are there.
            Engine.current.data.SetAside(file, e.Message, (e as JsonException)?.Path?.TrimStart('$', '.'));
            return null;
        }
    }

    /// <summary>
    /// Conditions and actions of a kind that this game doesn't have, as those of a later one. Each leaves an empty line, which the
    /// workshop shows, and the rest of the map is there.
    /// </summary>
    static void ForgetUnknown(JsonNode? node)
    {
        if (node is JsonArray list)
        {
            foreach (var item in list)
                ForgetUnknown(item);
            return;
        }
        foreach (var (name, value) in node as JsonObject ?? [])
        {
            ForgetUnknown(value);
            if (value is JsonArray parts && KindsIn(name) is { Length: > 0 } kinds)
                for (int i = 0; i < parts.Count; i++)
                    if (parts[i] is JsonObject part && !Array.Exists(kinds, kind => kind.GetType().Name == part["$type"]?.ToString()))
                        parts[i] = null;
        }
    }

    static object[] KindsIn(string list) =>
        list switch
        {
            "conditions" => TriggerKinds.GetAIConditions(),
            "actions" => TriggerKinds.GetAIActions(),
            _ => [],
        };

    static void NameKinds(JsonTypeInfo info)
    {
        object[] kinds =
            info.Type == typeof(ICondition) ? TriggerKinds.GetAIConditions()
            : info.Type == typeof(IAction) ? TriggerKinds.GetAIActions()
            : [];
        if (kinds.Length == 0)
            return;
        info.PolymorphismOptions = new JsonPolymorphismOptions();
        foreach (object kind in kinds)
            info.PolymorphismOptions.DerivedTypes.Add(new JsonDerivedType(kind.GetType(), kind.GetType().Name));
    }

    static void LeaveOutPictures(JsonTypeInfo info)
    {
        for (int i = info.Properties.Count - 1; i >= 0; i--)
            if (info.Properties[i].PropertyType == typeof(Texture))
                info.Properties.RemoveAt(i);
    }

    sealed class Place(string file)
    {
        public readonly string file = file;
        public bool isSaved = true;

        /// <summary>Its name and number there are its own. A friend's map whose new ones couldn't be saved is a newcomer the next time, too.</summary>
        public bool isKnown;
    }
}
