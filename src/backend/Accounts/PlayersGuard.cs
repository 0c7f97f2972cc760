using System.Security.Cryptography;
using System.Text;
using Microsoft.Data.Sqlite;

namespace Backend.Accounts;

/// <summary>
/// For a game's own server, where nobody makes backups: keeps a copy of the players' file, and a sum that tells whether the file is
/// still what the server has left.
/// </summary>
internal sealed class PlayersGuard(string players)
{
    // The database's own numbers.
    const int Corrupt = 11,
        NotADatabase = 26;

    const long LongJournal = 16 << 20;

    readonly string sum = SumFile(players),
        copy = players + ".copy",
        journal = players + "-wal";

    public bool IsJournalLong => new FileInfo(journal) is { Exists: true, Length: > LongJournal };

    public static bool IsDamage(SqliteException fault) => fault.SqliteErrorCode is Corrupt or NotADatabase;

    /// <summary>From here on the file may change.</summary>
    public static void Forget(string players) => File.Delete(SumFile(players));

    /// <summary>The same for a file that is open. False when nothing can be written there any more, and so nothing changes.</summary>
    public static bool TryForget(string players)
    {
        try
        {
            Forget(players);
            return true;
        }
        catch (Exception fault) when (fault is IOException or UnauthorizedAccessException)
        {
            return false;
        }
    }

    /// <summary>Fails like all work with a damaged file when the database finds it at fault.</summary>
    public static void CheckForm(SqliteConnection file)
    {
        using var command = file.CreateCommand();
        command.CommandText = "PRAGMA quick_check(1)";
        if (command.ExecuteScalar() is not "ok")
            throw new SqliteException("The file is damaged.", Corrupt);
    }

    /// <summary>Before anybody opens the file.</summary>
    /// <exception cref="DamagedPlayersException">Something else has changed, emptied or removed it.</exception>
    public void Check()
    {
        bool isThere = new FileInfo(players) is { Exists: true, Length: > 0 };
        if (isThere ? File.Exists(sum) && File.ReadAllText(sum) != SumOf(players) : File.Exists(copy))
            throw Damage();
    }

    /// <summary>When everybody has closed the file.</summary>
    public void Seal()
    {
        // Somebody is making a backup, and changes the file when he is done.
        if (new FileInfo(journal) is { Exists: true, Length: > 0 })
            return;
        try
        {
            Replace(copy, File.ReadAllBytes(players));
            Replace(sum, Encoding.ASCII.GetBytes(SumOf(copy)));
        }
        catch (Exception fault) when (fault is IOException or UnauthorizedAccessException)
        {
            // The disk is full or gone, and whoever wants to save something hears of it. The last copy is still there.
        }
    }

    public DamagedPlayersException Damage() =>
        new(players, IsSound(copy) ? File.GetLastWriteTime(copy) : null, UseCopy, BeginAnew, IsOther() ? UseOther : null);

    /// <summary>Somebody has put a backup there. Each start gives the file another mark, which no damage leaves sound.</summary>
    bool IsOther() => IsSound(players) && File.Exists(copy) && PlayersJournal.ReadMark(players) != PlayersJournal.ReadMark(copy);

    static bool IsSound(string file)
    {
        // An empty file is a sound database, but holds nobody.
        if (new FileInfo(file) is not { Exists: true, Length: > 0 })
            return false;
        try
        {
            // Nothing is made beside it.
            using var connection = new SqliteConnection($"Data Source={new Uri(file).AbsoluteUri}?immutable=1;Mode=ReadOnly;Pooling=False");
            connection.Open();
            CheckForm(connection);
            return true;
        }
        catch (SqliteException)
        {
            return false;
        }
    }

    void UseCopy()
    {
        // The journal goes on where this copy was made, or belongs to another state of the file.
        bool isLast = File.Exists(sum) && File.ReadAllText(sum) == SumOf(copy);
        SetAside(keepsJournal: isLast);
        Replace(players, File.ReadAllBytes(copy));
    }

    void BeginAnew()
    {
        SetAside(keepsJournal: false);
        KeepFormer();
    }

    void UseOther()
    {
        File.Delete(sum);
        KeepFormer();
    }

    void KeepFormer()
    {
        if (File.Exists(copy))
            File.Move(copy, players + ".former", overwrite: true);
    }

    void SetAside(bool keepsJournal)
    {
        if (File.Exists(players))
            File.Move(players, players + ".damaged", overwrite: true);
        File.Delete(players + "-shm");
        if (keepsJournal)
            return;
        File.Delete(journal);
        File.Delete(sum);
    }

    static string SumFile(string players) => players + ".sum";

    static string SumOf(string file) => Convert.ToHexString(SHA256.HashData(File.ReadAllBytes(file)));

    static void Replace(string file, byte[] content)
    {
        string beside = file + ".new";
        using (var stream = File.Create(beside))
        {
            stream.Write(content);
            stream.Flush(flushToDisk: true);
        }
        File.Move(beside, file, overwrite: true);
    }
}
