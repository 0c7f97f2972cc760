using System.Globalization;
using System.Text.RegularExpressions;

namespace Backend.Configuration;

/// <summary>The maps lie beside this content, and only games read them. A match on one that is gone would never begin.</summary>
internal static partial class ContentMaps
{
    /// <summary>None where a server stands without the games' content.</summary>
    public static IEnumerable<string> FilesBeside(string folder) =>
        Directory.Exists(Path.Combine(folder, "..", "maps"))
            ? Directory.EnumerateFiles(Path.Combine(folder, "..", "maps"), "*.json").Order(StringComparer.Ordinal)
            : [];

    public static IEnumerable<string> FindMissing(ServerSettings settings, string folder)
    {
        var known = FilesBeside(folder).Select(static file => IdOf(File.ReadAllText(file))).ToHashSet();
        return known.Count == 0 ? [] : settings.MatchMaps.Except(known).Select(static id => $"server.json: matchMaps has the map {id}, which is gone");
    }

    static int IdOf(string map) => Id().Match(map) is { Success: true } id ? int.Parse(id.Groups[1].Value, CultureInfo.InvariantCulture) : 0;

    // The map's own comes before those of its places.
    [GeneratedRegex("\"id\":\\s*(\\d{1,9})\\b")]
    private static partial Regex Id();
}
