namespace Hollin;

public sealed partial class Assets
{
    // Number of files that are being read at the moment, each because another one refers to it.
    int depth;

    internal Func<DataNode, AssetReader, object?>? FindConverter(Type type) => converters.GetValueOrDefault(type);

    /// <summary>A string in a file is the path of this type's file, not its content.</summary>
    internal bool IsLoadable(Type type) => typeof(IAsset).IsAssignableFrom(type) || loaders.ContainsKey(type);

    /// <summary>Loads an asset that another one refers to. It is released together with that one.</summary>
    internal object? LoadFor(Entry user, Type type, string path, string location, List<string> faults)
    {
        var entry = Open(type, path, location, faults, null);
        if (entry != null)
            user.uses.Add(entry);
        return entry?.asset;
    }

    Entry? Open(Type type, string path, string location, List<string> faults, byte[]? bytes)
    {
        if (Locate(type, path) is not { } key)
        {
            faults.Add(location + MissingText(type, path));
            return null;
        }
        if (!entries.TryGetValue(key, out var entry))
        {
            string? file = FileOf(key);
            entry = new Entry(key, file != null ? Path.GetRelativePath(folder, file).Replace('\\', '/') : key);
            entries[key] = entry;
            bool isMade = false;
            try
            {
                isMade = TryMake(entry, type, file, faults, bytes);
            }
            finally
            {
                if (!isMade)
                    Drop(entry);
            }
            if (!isMade)
                return null;
        }
        if (type.IsInstanceOfType(entry.asset))
            return entry;
        faults.Add($"{location}\"{key}\" is a {entry.asset?.GetType().Name}, not a {type.Name}.");
        return null;
    }

    void Drop(Entry entry)
    {
        entries.Remove(entry.key);
        entry.Free();
        // The assets that the asset had loaded itself.
        if (entry.asset == null || !owned.Remove(entry.asset, out var its))
            return;
        foreach (var other in its)
            other.owners--;
    }

    bool TryMake(Entry entry, Type type, string? file, List<string> faults, byte[]? bytes)
    {
        int before = faults.Count;
        depth++;
        try
        {
            if (provided.TryGetValue(entry.key, out var make))
            {
                entry.asset = make();
                return true;
            }
            bytes ??= File.ReadAllBytes(file!);
            entry.asset = loaders.TryGetValue(type, out var load)
                ? load(entry.file, bytes)
                : new AssetReader(this, entry, faults).ReadRoot(type, DataNode.Parse(bytes, entry.file));
        }
        catch (AssetException e)
        {
            faults.AddRange(e.faults);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException or FormatException or InvalidDataException)
        {
            faults.Add($"{entry.file}: {e.Message}");
        }
        finally
        {
            depth--;
        }
        return faults.Count == before && entry.asset != null;
    }

    // The key of an existing asset, or null.
    string? Locate(Type type, string path)
    {
        string key = path.EndsWith(".json", StringComparison.Ordinal) ? path[..^5] : path;
        if (Exists(key))
            return key;
        return types.FolderOf(type) is { } own && Exists($"{own}/{key}") ? $"{own}/{key}" : null;
    }

    bool Exists(string key) => entries.ContainsKey(key) || provided.ContainsKey(key) || FileOf(key) != null;

    string? FileOf(string key)
    {
        if (key.Length == 0 || key.Contains("..") || key.Contains('\\') || Path.IsPathRooted(key))
            return null;
        string plain = Path.Combine(folder, key);
        if (File.Exists(plain + ".json"))
            return plain + ".json";
        return File.Exists(plain) ? plain : null;
    }

    string MissingText(Type type, string path)
    {
        string location = types.FolderOf(type) is { } own && !path.Contains('/') ? $"{own}/{path}" : path;
        return $"There is no {type.Name} \"{path}\" (looked for content/{location}).{Spelling.Hint(location, AllKeys())}";
    }

    /// <summary>The sorted paths of all assets in this folder and its subfolders. Empty if the folder doesn't exist.</summary>
    public IReadOnlyList<string> List(string path)
    {
        root ??= ContentFolder.Find();
        return root == null ? [] : [.. FileKeys(path)];
    }

    IEnumerable<string> AllKeys() => FileKeys("").Concat(provided.Keys);

    IEnumerable<string> FileKeys(string path) =>
        !Directory.Exists(Path.Combine(folder, path))
            ? []
            : Directory
                .EnumerateFiles(Path.Combine(folder, path), "*", SearchOption.AllDirectories)
                .Select(f => Path.GetRelativePath(folder, f).Replace('\\', '/'))
                .Select(f => f.EndsWith(".json", StringComparison.Ordinal) ? f[..^5] : f)
                .Order(StringComparer.Ordinal);

    internal sealed class Entry(string key, string file)
    {
        public readonly string key = key,
            file = file;
        public readonly HashSet<Entry> uses = [];
        readonly List<ConfigAsset> parts = [];
        public object? asset;
        public int owners;
        public bool isMarked;

        /// <summary>Adds a config that is written inside another one's file. It is released together with that one.</summary>
        public void AddPart(ConfigAsset part)
        {
            if (part.name.Length == 0)
                part.name = $"{Path.GetFileNameWithoutExtension(file)}/{parts.Count}";
            part.path = $"{key}#{parts.Count}";
            parts.Add(part);
            part.OnLoaded();
        }

        public void Mark()
        {
            if (isMarked)
                return;
            isMarked = true;
            foreach (var used in uses)
                used.Mark();
        }

        public void Free()
        {
            (asset as ConfigAsset)?.Destroy();
            (asset as IDisposable)?.Dispose();
            foreach (var part in parts)
                part.Destroy();
        }
    }
}
