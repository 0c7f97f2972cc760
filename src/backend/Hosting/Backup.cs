using Backend.Accounts;
using Microsoft.Data.Sqlite;

namespace Backend.Hosting;

/// <summary>A copy of all that a server can't make anew, also while it runs. The copy is a data folder itself.</summary>
internal static class Backup
{
    const string Players = "players.db",
        Certificate = "certificate.pfx",
        Matches = "matches";

    /// <exception cref="IOException">There is no server's data, or the copy can't be written.</exception>
    public static void Create(string dataFolder, string target)
    {
        if (!File.Exists(Path.Combine(dataFolder, Players)))
            throw new IOException($"There are no players in {dataFolder}. Name the server's folder with --data.");
        if (File.Exists(Path.Combine(target, Players)))
            throw new IOException($"{target} has players already. Name a new folder.");
        try
        {
            Directory.CreateDirectory(Path.Combine(target, Matches));
        }
        catch (Exception fault) when (fault is IOException or UnauthorizedAccessException)
        {
            throw new IOException($"The folder {target} can't be made. Name another one.", fault);
        }

        // First the matches that wait for their verdict: what is paid meanwhile is known to the players' file, and isn't paid twice.
        if (Directory.Exists(Path.Combine(dataFolder, Matches)))
            foreach (string file in Directory.EnumerateFiles(Path.Combine(dataFolder, Matches)))
                CopyIfThere(file, Path.Combine(target, Matches, Path.GetFileName(file)));
        CopyIfThere(Path.Combine(dataFolder, Certificate), Path.Combine(target, Certificate));
        CopyPlayers(Path.Combine(dataFolder, Players), Path.Combine(target, Players));
    }

    static void CopyPlayers(string from, string to)
    {
        string beside = to + ".new";
        File.Delete(beside);
        // Whoever closes the file last puts its journal into it.
        PlayersGuard.Forget(from);
        try
        {
            using (var source = Open(from, SqliteOpenMode.ReadWrite))
            using (var copy = Open(beside, SqliteOpenMode.ReadWriteCreate))
            {
                source.BackupDatabase(copy);
                PlayersJournal.Part(copy);
            }
            File.Move(beside, to);
        }
        catch (SqliteException fault)
        {
            throw new IOException($"The players could not be copied: {fault.Message}", fault);
        }
    }

    static SqliteConnection Open(string path, SqliteOpenMode mode)
    {
        var connection = new SqliteConnection(
            new SqliteConnectionStringBuilder
            {
                DataSource = path,
                Mode = mode,
                Pooling = false,
            }.ToString()
        );
        connection.Open();
        return connection;
    }

    static void CopyIfThere(string from, string to)
    {
        try
        {
            File.Copy(from, to, overwrite: true);
        }
        catch (FileNotFoundException)
        {
            // Its match has got its verdict in this moment, or nobody but this machine has ever been served.
        }
    }
}
