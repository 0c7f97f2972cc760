using System.Text.Json;

namespace Hollin;

public sealed partial class Assets
{
    List<(IAssetRef reference, string location)>? references;
    List<(TextRef text, string location)>? namedTexts;

    /// <summary>Returns what is wrong with a text's key, or null.</summary>
    internal Func<TextRef, string?>? textFault { get; set; }

    /// <summary>
    /// Loads every JSON file under <c>content/</c> with everything that it refers to, releases it all again and returns one line for each error. For
    /// tests, and for people who edit the files.
    /// </summary>
    /// <param name="folders">Only checks these folders, for a program that doesn't know all types.</param>
    public IReadOnlyList<string> CheckAll(params string[] folders)
    {
        var faults = new List<string>();
        foreach (string _ in CheckStepwise(faults, folders)) { }
        return [.. faults.Distinct()];
    }

    /// <summary>Does the same as <see cref="CheckAll"/> in small steps, for a running game.</summary>
    /// <returns>The file that was just checked.</returns>
    public IEnumerable<string> CheckStepwise(List<string> faults, params string[] folders)
    {
        object owner = new();
        references = [];
        namedTexts = [];
        foreach (string key in folders.Length == 0 ? FileKeys("") : folders.SelectMany(FileKeys))
        {
            if (FileOf(key) is { } file && file.EndsWith(".json", StringComparison.Ordinal))
                Check(key, file, owner, faults);
            yield return key;
        }
        foreach (var (key, type) in types.SingleFiles)
            if (!Exists(key) && (folders.Length == 0 || folders.Contains(key.Split('/')[0])))
                faults.Add(MissingText(type, key));
        // The list can grow in the loop, because assets can refer to others.
        for (int i = 0; i < references.Count; i++)
        {
            var (reference, location) = references[i];
            if (!string.IsNullOrEmpty(reference.path) && Open(reference.assetType, reference.path, location, faults, null) is { } entry)
                Own(entry, owner);
            yield return reference.path ?? "";
        }
        foreach (var (text, location) in namedTexts)
            if (textFault?.Invoke(text) is { } fault)
                faults.Add(location + fault);
        references = null;
        namedTexts = null;
        Release(owner);
        FreeUnused();
    }

    internal void NoteReference(IAssetRef reference, string location) => references?.Add((reference, location));

    internal void NoteText(TextRef text, string location) => namedTexts?.Add((text, location));

    void Check(string key, string file, object owner, List<string> faults)
    {
        var type = types.TypeIn(key) ?? (HasType(file, key, faults) ? typeof(ConfigAsset) : null);
        if (type == null)
            faults.Add($"{key}.json: Nothing says what this file holds. Add a field \"type\", or list it with assets.types.AddFile or AddFolder.");
        else if (Open(type, key, "", faults, null) is { } entry)
            Own(entry, owner);
    }

    static bool HasType(string file, string key, List<string> faults)
    {
        try
        {
            return DataNode.Parse(File.ReadAllBytes(file), key + ".json")["type"] is { kind: JsonValueKind.String };
        }
        catch (AssetException e)
        {
            faults.AddRange(e.faults);
            return true;
        }
    }

    void Own(Entry entry, object owner)
    {
        if (!owned.TryGetValue(owner, out var mine))
            owned[owner] = mine = [];
        if (mine.Add(entry))
            entry.owners++;
    }
}
