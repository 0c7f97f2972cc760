using System.Collections.Concurrent;
using System.Runtime.ExceptionServices;
using Backend.Hosting;
using Cindermoor.Interop;
using Cindermoor.Interop.Identity;
using Google.Protobuf;
using Microsoft.Data.Sqlite;

namespace Backend.Accounts;

/// <summary>
/// The database file. Each change is one transaction that is on the disk before the call returns, so the server may
/// die at any moment.
/// </summary>
internal sealed partial class AccountStore : IDisposable
{
    const int UniqueViolation = 19;

    const string Settings = """
        PRAGMA journal_mode = WAL;
        PRAGMA synchronous = FULL;
        PRAGMA foreign_keys = ON;
        """;

    // PERF: whole players take four times as long, and a page of the leaderboard has fifty of them.
    static readonly MessageParser<PlayerFace> faces = PlayerFace.Parser.WithDiscardUnknownFields(true);

    readonly Lock gate = new();
    readonly ConcurrentQueue<Change> waiting = new();
    readonly SqliteConnection connection;
    readonly string path;
    readonly PlayersGuard? guard;
    string? server;
    bool hasNewcomer;

    // Who only wants to know something doesn't wait until others' changes are on the disk.
    readonly Lock reading = new();
    readonly SqliteConnection reader;

    /// <param name="keepsCopy">Beside the file, for who has nobody that makes backups.</param>
    /// <exception cref="DamagedPlayersException">The file is damaged.</exception>
    /// <exception cref="IOException">It can't be written.</exception>
    public AccountStore(string folder, bool keepsCopy = false)
    {
        path = Path.Combine(folder, "players.db");
        guard = keepsCopy ? new PlayersGuard(path) : null;
        string address = new SqliteConnectionStringBuilder { DataSource = path, Pooling = false }.ToString();
        connection = new SqliteConnection(address);
        reader = new SqliteConnection(address);
        try
        {
            guard?.Check();
            PlayersGuard.Forget(path);
            PlayersJournal.Check(path);
            connection.Open();
            reader.Open();
            PlayersGuard.CheckForm(connection);
            if (StoreSteps.IsNewer(connection))
                throw new IOException($"{path} comes from a newer version of the game. Start that one, or begin anew in another folder: --data FOLDER.");
            Run(Settings);
            StoreSteps.Take(connection);
            // Whatever befalls the journal, it only holds what has changed since this start.
            PlayersJournal.Begin(path, connection);
            if (guard is not null)
                Seal();
        }
        catch (SqliteException fault)
        {
            reader.Dispose();
            connection.Dispose();
            throw PlayersGuard.IsDamage(fault)
                ? (guard ?? new PlayersGuard(path)).Damage()
                : new IOException(StorageTrouble.Explain(fault, folder) ?? $"{path}: {fault.Message}", fault);
        }
        catch (IOException)
        {
            reader.Dispose();
            connection.Dispose();
            throw;
        }
    }

    /// <summary>
    /// Puts the journal into the file, and a copy beside it. Only once nobody has the file open it stays as it is; what changes after
    /// this goes into the journal.
    /// </summary>
    void Seal()
    {
        if (!PlayersGuard.TryForget(path))
            return;
        reader.Close();
        connection.Close();
        guard!.Seal();
        connection.Open();
        reader.Open();
        Run(Settings);
        Run("PRAGMA wal_autocheckpoint = 0");
    }

    /// <summary>
    /// Games used to tell every server the device's own id. Who comes back with the secret that is meant for this one is the
    /// same player.
    /// </summary>
    /// <param name="name">By which games know this server. Only another one than last time gives anything to do.</param>
    /// <returns>False when games have known it by a certificate that it doesn't have any more: to them it is a stranger.</returns>
    public bool ExpectGuestsOf(string name)
    {
        bool isKnown = true;
        connection.CreateFunction("key_here", (string device) => KeyHere(device, name), isDeterministic: true);
        TryStore(() =>
        {
            server = name;
            if (Query("SELECT server FROM known_as ORDER BY rowid DESC") as string == name)
                return true;
            // Without a certificate it is only known on this machine, by a shorter name.
            isKnown =
                Query("SELECT 1 FROM known_as WHERE server = $name", ("$name", name)) is not null
                || Query("SELECT 1 FROM known_as WHERE length(server) = 64 AND length($name) = 64", ("$name", name)) is null;
            Run("DELETE FROM known_as WHERE server = $name", ("$name", name));
            Run("INSERT INTO known_as VALUES ($name)", ("$name", name));
            Run(
                "INSERT OR IGNORE INTO logins SELECT $here, key_here(account), player FROM logins WHERE kind = $device",
                ("$here", (int)LoginKind.DeviceHere),
                ("$device", (int)LoginKind.Device)
            );
            return true;
        });
        return isKnown;
    }

    static string KeyHere(string deviceKey, string server) => GuestAccount.KeyOf(GuestAccount.SecretFor(deviceKey, server));

    public void Dispose()
    {
        lock (reading)
            reader.Dispose();
        lock (gate)
        {
            bool isWritable = connection.State != System.Data.ConnectionState.Open || PlayersGuard.TryForget(path);
            connection.Dispose();
            if (isWritable)
                guard?.Seal();
        }
    }

    /// <summary>The player and the login come together, or not at all.</summary>
    /// <returns>Null when the name or the account is taken.</returns>
    public long? AddPlayer(LoginKind kind, string account, string name, Func<long, PlayerState> create)
    {
        long id = 0;
        return TryStore(() =>
        {
            if (!TryRun("INSERT INTO players (name, state) VALUES ($name, x'')", ("$name", name)))
                return false;
            using var query = Command(connection, "SELECT last_insert_rowid()", []);
            id = (long)query.ExecuteScalar()!;
            if (!TryInsertLogin(kind, account, id))
                return false;
            if (kind == LoginKind.Device && server is not null)
                TryInsertLogin(LoginKind.DeviceHere, KeyHere(account, server), id);
            Run("UPDATE players SET state = $state WHERE id = $id", ("$state", create(id).ToByteArray()), ("$id", id));
            hasNewcomer = true;
            return true;
        })
            ? id
            : null;
    }

    public PlayerState? LoadPlayer(long id)
    {
        lock (reading)
        {
            return Query("SELECT state FROM players WHERE id = $id", ("$id", id)) is byte[] state ? PlayerState.Parser.ParseFrom(state) : null;
        }
    }

    /// <summary>All of them, or none.</summary>
    /// <returns>False when another player has the name; nothing is stored then.</returns>
    public bool TrySavePlayers(IReadOnlyCollection<(long Id, PlayerState State)> players) =>
        TryStore(() => players.All(player => TrySavePlayer(player.Id, player.State)));

    /// <summary>Comes back when the change is on the disk. What others want to store meanwhile goes there in one piece with it.</summary>
    /// <returns>False when the change itself has said so; nothing of it is stored then.</returns>
    bool TryStore(Func<bool> work)
    {
        var change = new Change(work);
        waiting.Enqueue(change);
        lock (gate)
            if (!change.IsDone)
                StoreWaiting();
        change.Failure?.Throw();
        return change.IsStored;
    }

    // Some systems let a program write on into a file that has been deleted, and throw it all away at its end.
    void CheckFile()
    {
        if (!File.Exists(path))
            throw new DirectoryNotFoundException($"{path} has been deleted.");
    }

    void StoreWaiting()
    {
        var changes = new List<Change>();
        while (waiting.TryDequeue(out var change))
            changes.Add(change);
        try
        {
            CheckFile();
            using var transaction = connection.BeginTransaction();
            changes.ForEach(change => Store(change, transaction));
            transaction.Commit();
        }
        catch (Exception fault)
        {
            changes.ForEach(change => change.Failure = ExceptionDispatchInfo.Capture(fault));
        }
        changes.ForEach(static change => change.IsDone = true);
        // Somebody who stands in the journal alone would be forgotten with it.
        if (guard is null || !hasNewcomer && !guard.IsJournalLong || !File.Exists(path))
            return;
        hasNewcomer = false;
        lock (reading)
            Seal();
    }

    // One that fails takes only itself back.
    static void Store(Change change, SqliteTransaction all)
    {
        const string one = "one";
        all.Save(one);
        try
        {
            change.IsStored = change.Work();
        }
        catch (Exception fault)
        {
            change.Failure = ExceptionDispatchInfo.Capture(fault);
        }
        if (change.IsStored)
            all.Release(one);
        else
            all.Rollback(one);
    }

    /// <summary>The best players of a division, from the given place on.</summary>
    public List<(UserProfile.Types.Base Player, int Score)> LoadPlaces(int season, int tour, int division, int skip, int count)
    {
        lock (reading)
        {
            using var command = Command(
                reader,
                // The page first: players are only looked up for its rows.
                "SELECT score, (SELECT state FROM players WHERE id = player) FROM"
                    + " (SELECT player, score, reached FROM scores WHERE season = $season AND tour = $tour AND division = $division"
                    + " ORDER BY score DESC, reached, player LIMIT $count OFFSET $skip) ORDER BY score DESC, reached, player",
                [("$season", season), ("$tour", tour), ("$division", division), ("$count", count), ("$skip", skip)]
            );
            using var rows = command.ExecuteReader();
            var places = new List<(UserProfile.Types.Base, int)>();
            while (rows.Read())
                places.Add((faces.ParseFrom((byte[])rows[1]).Profile.Base, rows.GetInt32(0)));
            return places;
        }
    }

    /// <summary>All that the players have earned together on the bounty board of a season.</summary>
    public long SumBounties(int season)
    {
        lock (reading)
            return (long)Query("SELECT IFNULL(SUM(score), 0) FROM bounties WHERE season = $season", ("$season", season))!;
    }

    /// <summary>How many players of the division stand before this one.</summary>
    public int CountBetter(long player, TourStanding standing)
    {
        lock (reading)
        {
            return (int)
                (long)
                    Query(
                        "SELECT COUNT(*) FROM scores WHERE season = $season AND tour = $tour AND division = $division"
                            + " AND (score > $score OR (score = $score AND (reached, player) < ($reached, $player)))",
                        ("$season", standing.Season),
                        ("$tour", standing.Tour),
                        ("$division", standing.Division),
                        ("$score", standing.Score),
                        ("$reached", standing.Reached.ToDateTime().Ticks),
                        ("$player", player)
                    )!;
        }
    }

    /// <summary>Its logins and tokens go with it.</summary>
    public void DeletePlayer(long id) =>
        TryStore(() =>
        {
            Run("DELETE FROM players WHERE id = $id", ("$id", id));
            return true;
        });

    bool TrySavePlayer(long id, PlayerState state)
    {
        if (
            !TryRun(
                "UPDATE players SET name = $name, state = $state WHERE id = $id",
                ("$name", state.Profile.Base.Name),
                ("$state", state.ToByteArray()),
                ("$id", id)
            )
        )
            return false;
        // A closed account has no place on the boards, until it is opened again.
        if (state.IsBlocked)
            Run("DELETE FROM scores WHERE player = $id", ("$id", id));
        else
            foreach (var standing in state.Tours)
                SaveScore(id, standing);
        foreach (var board in state.Quests.Where(quest => quest.Type == QuestType.BountyBoard))
            Run(
                "INSERT OR REPLACE INTO bounties (season, player, score) VALUES ($season, $player, $score)",
                ("$season", board.Season),
                ("$player", id),
                ("$score", board.Score)
            );
        return true;
    }

    void SaveScore(long player, TourStanding standing) =>
        Run(
            "INSERT OR REPLACE INTO scores (season, tour, division, player, score, reached)" + " VALUES ($season, $tour, $division, $player, $score, $reached)",
            ("$season", standing.Season),
            ("$tour", standing.Tour),
            ("$division", standing.Division),
            ("$player", player),
            ("$score", standing.Score),
            ("$reached", standing.Reached.ToDateTime().Ticks)
        );

    bool TryRun(string sql, params ReadOnlySpan<(string Name, object Value)> values)
    {
        try
        {
            Run(sql, values);
            return true;
        }
        catch (SqliteException fault) when (fault.SqliteErrorCode == UniqueViolation)
        {
            return false;
        }
    }

    void Run(string sql, params ReadOnlySpan<(string Name, object Value)> values)
    {
        using var command = Command(connection, sql, values);
        command.ExecuteNonQuery();
    }

    object? Query(string sql, params ReadOnlySpan<(string Name, object Value)> values)
    {
        using var command = Command(reader, sql, values);
        return command.ExecuteScalar();
    }

    static SqliteCommand Command(SqliteConnection connection, string sql, ReadOnlySpan<(string Name, object Value)> values)
    {
        var command = connection.CreateCommand();
        command.CommandText = sql;
        foreach (var (name, value) in values)
            command.Parameters.AddWithValue(name, value);
        return command;
    }

    /// <summary>What one caller waits for. The gate guards all but the work.</summary>
    sealed class Change(Func<bool> work)
    {
        public Func<bool> Work => work;
        public bool IsDone { get; set; }
        public bool IsStored { get; set; }
        public ExceptionDispatchInfo? Failure { get; set; }
    }
}
