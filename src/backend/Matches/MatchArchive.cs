using System.Globalization;
using System.IO.Compression;
using Backend.Referees;
using Cindermoor.Interop;
using Google.Protobuf;

namespace Backend.Matches;

/// <summary>
/// Matches that have ended, each in a file: those that wait for their verdict, also over a new start, and the others for some days,
/// in case of a complaint.
/// </summary>
internal sealed class MatchArchive(LocalBackendOptions options, TimeProvider clock, ILogger<MatchArchive> log)
{
    const string Judged = ".match",
        Waiting = ".waiting";

    /// <summary>How long a match is kept for questions.</summary>
    static readonly TimeSpan Lifetime = TimeSpan.FromDays(3);

    readonly string folder = FolderIn(options.DataFolder);
    long nextSweep;

    readonly Lock gate = new();

    /// <summary>The last one of each match.</summary>
    readonly Dictionary<long, Task> saves = [];

    public static string FolderIn(string dataFolder) => Path.Combine(dataFolder, "matches");

    /// <summary>A match without a verdict will be judged after a new start, one with a verdict only lies there.</summary>
    public void SaveLater(MatchRecord match, BattleFinishMatchResponse? verdict = null)
    {
        long id = match.Match.MatchId;
        lock (gate)
        {
            // One after the other, so that the last one stays.
            var save = saves.GetValueOrDefault(id, Task.CompletedTask).ContinueWith(_ => TrySave(match, verdict), TaskScheduler.Default);
            saves[id] = save;
            _ = save.ContinueWith(_ => Forget(id, save), TaskScheduler.Default);
        }
    }

    void Forget(long id, Task save)
    {
        lock (gate)
            if (saves.GetValueOrDefault(id) == save)
                saves.Remove(id);
    }

    /// <summary>Until all is on the disk.</summary>
    public Task FlushAsync()
    {
        lock (gate)
            return Task.WhenAll(saves.Values);
    }

    void TrySave(MatchRecord match, BattleFinishMatchResponse? verdict)
    {
        match.Verdict = verdict;
        try
        {
            Save(match);
        }
        catch (Exception fault) when (fault is IOException or UnauthorizedAccessException)
        {
            log.LogError(fault, "Match {Match} could not be kept: {Fault}", match.Match.MatchId, fault.Message);
        }
    }

    void Save(MatchRecord match)
    {
        Directory.CreateDirectory(folder);
        string path = PathOf(match.Match.MatchId, match.Verdict is null ? Waiting : Judged),
            beside = path + ".new";
        using (var file = File.Create(beside))
        {
            using (var packed = new GZipStream(file, CompressionLevel.Fastest, leaveOpen: true))
                match.WriteTo(packed);
            file.Flush(flushToDisk: match.Verdict is null);
        }
        File.Move(beside, path, overwrite: true);
        if (match.Verdict is not null)
            File.Delete(PathOf(match.Match.MatchId, Waiting));
        Sweep();
    }

    /// <returns>Null when it was never stored, is long over, or can't be read any more.</returns>
    public MatchRecord? Find(long id)
    {
        try
        {
            return Find(folder, id);
        }
        catch (InvalidDataException damage)
        {
            log.LogError("{Damage}", damage.Message);
            return null;
        }
    }

    /// <summary>The same in a server's data folder, also while it runs.</summary>
    /// <exception cref="InvalidDataException">Its file is damaged.</exception>
    public static MatchRecord? FindIn(string dataFolder, long id) => Find(FolderIn(dataFolder), id);

    static MatchRecord? Find(string folder, long id) =>
        new[] { Judged, Waiting }.Select(extension => PathOf(folder, id, extension)).FirstOrDefault(File.Exists) is { } path ? Read(path) : null;

    /// <summary>Those without a verdict, the oldest first.</summary>
    public IEnumerable<long> FindWaiting() =>
        Directory.Exists(folder)
            ? Directory
                .EnumerateFiles(folder, "*" + Waiting)
                // Folders that were copied by hand may have others beside them.
                .Select(static path => long.TryParse(Path.GetFileNameWithoutExtension(path), CultureInfo.InvariantCulture, out long id) ? id : 0)
                .Where(static id => id > 0)
                .Order()
            : [];

    static MatchRecord Read(string path)
    {
        try
        {
            using var packed = new GZipStream(File.OpenRead(path), CompressionMode.Decompress);
            if (MatchRecord.Parser.ParseFrom(packed) is { Match: not null } match)
                return match;
        }
        catch (Exception damage) when (damage is InvalidDataException or InvalidProtocolBufferException)
        {
            // Half of it is as little use as an empty file.
        }
        throw new InvalidDataException($"{path} is damaged. Delete it; its match can't be judged any more.");
    }

    // Once an hour.
    void Sweep()
    {
        long now = clock.GetUtcNow().Ticks,
            due = Interlocked.Read(ref nextSweep);
        if (now < due || Interlocked.CompareExchange(ref nextSweep, now + TimeSpan.TicksPerHour, due) != due)
            return;
        foreach (string path in Directory.EnumerateFiles(folder, "*" + Judged))
            if (File.GetLastWriteTimeUtc(path) < DateTime.UtcNow - Lifetime && !File.Exists(Path.ChangeExtension(path, Complaints.Extension)))
                File.Delete(path);
    }

    string PathOf(long id, string extension) => PathOf(folder, id, extension);

    static string PathOf(string folder, long id, string extension) => Path.Combine(folder, id.ToString(CultureInfo.InvariantCulture) + extension);
}
