using System.Globalization;
using System.Text.Json;
using Backend.Rules;
using Cindermoor.Interop;

namespace Backend.Matches;

/// <summary>
/// What players have to say about their opponents, each match's beside its own file, which stays as long as they do. Whoever runs the
/// server reads them.
/// </summary>
internal sealed class Complaints(LocalBackendOptions options, TimeProvider clock)
{
    public const string Extension = ".complaints";

    const int MostReasons = 10,
        LongestReason = 40;

    readonly Lock gate = new();
    readonly string folder = MatchArchive.FolderIn(options.DataFolder);

    /// <summary>One for each player of a match: a later one takes the place of the former.</summary>
    public void Add(MatchInfo match, long from, IReadOnlyCollection<string> reasons)
    {
        if (reasons.Count is 0 or > MostReasons || reasons.Any(reason => reason.Length is 0 or > LongestReason || !reason.All(IsPlain)))
            throw Refusal.BadRequest("A complaint has some short reasons.");
        var players = match.Players.Where(player => player.Slot != MatchPlayerSlot.Spectator).ToList();
        var complaint = new Complaint(
            clock.GetUtcNow(),
            match.MatchId,
            Name(players.Find(player => player.Profile.Id == from)!),
            string.Join(", ", players.Where(player => player.Profile.Id != from).Select(Name)),
            [.. reasons]
        );
        lock (gate)
        {
            Directory.CreateDirectory(folder);
            string path = Path.Combine(folder, match.MatchId.ToString(CultureInfo.InvariantCulture) + Extension);
            var known = File.Exists(path) ? Read(path).Where(other => other.From != complaint.From) : [];
            File.WriteAllLines(path + ".new", known.Append(complaint).Select(one => JsonSerializer.Serialize(one)));
            File.Move(path + ".new", path, overwrite: true);
        }
    }

    /// <summary>All that lie in a server's data folder, the newest first.</summary>
    public static IReadOnlyList<Complaint> ReadAll(string dataFolder) =>
        MatchArchive.FolderIn(dataFolder) is var folder && Directory.Exists(folder)
            ? [.. Directory.EnumerateFiles(folder, "*" + Extension).SelectMany(Read).OrderByDescending(complaint => complaint.Time)]
            : [];

    static IEnumerable<Complaint> Read(string path) => File.ReadAllLines(path).Select(line => JsonSerializer.Deserialize<Complaint>(line)!);

    static string Name(MatchPlayer player) => $"{player.Profile.Name} ({player.Profile.Id})";

    // They end up in an operator's terminal.
    static bool IsPlain(char sign) => char.IsAsciiLetterOrDigit(sign) || sign is '.' or '_' or '-';
}

/// <param name="From">Name and number.</param>
/// <param name="About">Name and number.</param>
internal sealed record Complaint(DateTimeOffset Time, long Match, string From, string About, string[] Reasons)
{
    /// <summary>The reasons are keys of texts, whose last word says enough.</summary>
    public override string ToString() => $"{From} about {About}: {string.Join(", ", Reasons.Select(reason => reason[(reason.LastIndexOf('.') + 1)..]))}";
}
