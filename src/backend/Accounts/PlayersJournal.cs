using System.Security.Cryptography;
using System.Text;
using Microsoft.Data.Sqlite;

namespace Backend.Accounts;

/// <summary>
/// A server that was killed leaves a journal beside the players' file. When a backup has taken that file's place since, the journal
/// belongs to another one, and would mix both. So each start marks the file, and remembers the mark.
/// </summary>
internal static class PlayersJournal
{
    // Where the database keeps the number that it leaves to programs.
    const int MarkAt = 68;

    const int MarkLength = 8;

    /// <summary>Before anybody opens the file: whoever closes it takes all the database's locks away.</summary>
    public static void Check(string players)
    {
        if (!File.Exists(players) || !File.Exists(MarkFile(players)))
            return;
        string known = File.ReadAllText(MarkFile(players));
        if (known.Length != MarkLength || !known.All(char.IsAsciiHexDigit) || known == ReadMark(players))
            return;
        File.Delete(players + "-wal");
        File.Delete(players + "-shm");
    }

    /// <summary>For a copy, to which no journal of the players' file belongs.</summary>
    public static void Part(SqliteConnection copy) => Mark(copy, 0);

    /// <summary>Puts the journal into the file, and begins a new one.</summary>
    public static void Begin(string players, SqliteConnection file)
    {
        int mark = RandomNumberGenerator.GetInt32(1, int.MaxValue);
        // While no mark is known no journal counts as strange.
        bool isMarked = TryRemember(players, "") && TryMark(file, mark);
        using var command = file.CreateCommand();
        command.CommandText = "PRAGMA wal_checkpoint(TRUNCATE)";
        // Whoever makes a backup at this moment holds it up.
        bool isInFile = (long)command.ExecuteScalar()! == 0;
        if (isMarked && isInFile)
            TryRemember(players, $"{mark:X8}");
    }

    static void Mark(SqliteConnection file, int mark)
    {
        using var command = file.CreateCommand();
        command.CommandText = $"PRAGMA application_id = {mark}";
        command.ExecuteNonQuery();
    }

    // A full disk keeps nobody from looking at what he has.
    static bool TryMark(SqliteConnection file, int mark)
    {
        try
        {
            Mark(file, mark);
            return true;
        }
        catch (SqliteException)
        {
            return false;
        }
    }

    // The file stays the same: after a power cut another one could be the former again.
    static bool TryRemember(string players, string mark)
    {
        try
        {
            using var known = File.Create(MarkFile(players));
            known.Write(Encoding.ASCII.GetBytes(mark));
            known.Flush(flushToDisk: true);
            return true;
        }
        catch (Exception fault) when (fault is IOException or UnauthorizedAccessException)
        {
            return false;
        }
    }

    static string MarkFile(string players) => players + ".mark";

    public static string ReadMark(string players)
    {
        Span<byte> mark = stackalloc byte[sizeof(int)];
        using var file = File.OpenRead(players);
        file.Position = MarkAt;
        return file.ReadAtLeast(mark, mark.Length, throwOnEndOfStream: false) < mark.Length ? "" : Convert.ToHexString(mark);
    }
}
