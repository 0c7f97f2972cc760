using System.Collections.Concurrent;
using Backend.Hosting;
using Backend.Matches;
using Backend.Referees;
using Cindermoor.Interop;
using Microsoft.Extensions.Logging;

namespace Backend.Tests;

public sealed class MatchArchiveTests : IDisposable
{
    readonly string data = Directory.CreateTempSubdirectory("backend-").FullName;

    public void Dispose() => Directory.Delete(data, recursive: true);

    /// <summary>Otherwise a single player could fill the disk.</summary>
    [Fact]
    public async Task TheOldestMatchesAreDeletedWhenTheyTakeTooMuchSpace()
    {
        (string Name, int Megabytes, int Hours, bool HasComplaint, bool IsKept)[] files =
        [
            ("1.match", 900, 200, true, true),
            ("2.match", 1, 80, false, false),
            ("3.match", 900, 3, false, false),
            ("4.match", 400, 2, false, false),
            ("5.match", 900, 1, false, true),
            ("6.waiting", 900, 200, false, true),
        ];
        string folder = Directory.CreateDirectory(MatchArchive.FolderIn(data)).FullName;
        foreach (var (name, megabytes, hours, hasComplaint, _) in files)
        {
            string path = Path.Combine(folder, name);
            using (var file = File.Create(path))
                file.SetLength(megabytes * 1_000_000L);
            File.SetLastWriteTimeUtc(path, DateTime.UtcNow.AddHours(-hours));
            if (hasComplaint)
                File.WriteAllText(Path.ChangeExtension(path, Complaints.Extension), "");
        }
        // A failure here must not keep the older ones.
        Directory.CreateDirectory(Path.Combine(folder, "4" + Complaints.Extension));

        string warning = Assert.Single(await SaveMatchAsync());

        Assert.Equal(
            files.Where(static file => file.IsKept).Select(static file => file.Name).Append("7.match").Order(),
            Directory
                .EnumerateFiles(folder)
                .Select(Path.GetFileName)
                .Where(static name => !name!.EndsWith(Complaints.Extension, StringComparison.Ordinal))
                .Order()
        );
        Assert.StartsWith("Could not delete old matches", warning);
    }

    [Fact]
    public async Task TheOperatorLearnsThatAMatchCantBeSaved()
    {
        File.WriteAllText(MatchArchive.FolderIn(data), "a file in place of the folder");
        Assert.StartsWith("Could not save match 7", Assert.Single(await SaveMatchAsync()));
    }

    /// <returns>What the server logs.</returns>
    async Task<IReadOnlyCollection<string>> SaveMatchAsync()
    {
        var lines = new ConcurrentQueue<string>();
        using var loggers = LoggerFactory.Create(builder => builder.AddProvider(new CallbackLogger.Provider((_, text) => lines.Enqueue(text))));
        var archive = new MatchArchive(
            new LocalBackendOptions { ContentFolder = "", DataFolder = data },
            TimeProvider.System,
            loggers.CreateLogger<MatchArchive>()
        );
        archive.QueueSave(new MatchRecord { Match = new MatchInfo { MatchId = 7 } }, new BattleFinishMatchResponse());
        await archive.FlushAsync();
        return lines;
    }
}
