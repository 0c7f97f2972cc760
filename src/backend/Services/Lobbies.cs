using System.Collections.Concurrent;
using System.Security.Cryptography;
using System.Text;
using Backend.Accounts;
using Backend.Matches;
using Backend.Operators;
using Backend.Referees;
using Backend.Rules;

namespace Backend.Services;

/// <summary>The private rooms by their codes.</summary>
internal sealed class Lobbies(RunningMatches matches, RefereeQueue referees, Maintenance maintenance, LocalBackendOptions options, TimeProvider clock)
{
    // Players leave their room for the battle, or for a meal, and come back to it.
    static readonly TimeSpan LongestAbsence = TimeSpan.FromHours(2);

    // None that looks like another one.
    const string Letters = "ABCDEFGHJKLMNPQRSTUVWXYZ23456789";
    const int CodeLength = 6,
        MarkLength = 2;

    /// <summary>Each code begins with it, so that one from another server is known as such. It stays the same from run to run.</summary>
    readonly string mark = string.Concat(
        SHA256
            .HashData(Encoding.UTF8.GetBytes($"{Environment.MachineName} {Path.GetFullPath(options.DataFolder)}"))
            .Take(MarkLength)
            .Select(static number => Letters[number % Letters.Length])
    );

    // Matchmaking versions are short.
    const int LongestVersion = 64;

    readonly ConcurrentDictionary<string, Lobby> lobbies = new(StringComparer.OrdinalIgnoreCase);

    /// <summary>The newest room of each player. Whoever opens another one has left it.</summary>
    readonly ConcurrentDictionary<long, string> own = new();
    long nextSweep;

    public async Task<string> CreateAsync(Player player, string version)
    {
        if (version.Length > LongestVersion)
            throw Refusal.BadRequest("There is no such version.");
        bool isUnlikeServer = await referees.IsUnlikeAsync(version);
        if (own.TryRemove(player.Id, out string? former) && Find(former) is { IsEmpty: true })
            lobbies.TryRemove(former, out _);
        Sweep();
        string code;
        do code = mark + RandomNumberGenerator.GetString(Letters, CodeLength);
        while (!lobbies.TryAdd(code, new Lobby(version, isUnlikeServer, matches, maintenance, clock)));
        own[player.Id] = code;
        return code;
    }

    // Once a minute.
    void Sweep()
    {
        var now = clock.GetUtcNow();
        long due = Interlocked.Read(ref nextSweep);
        if (now.Ticks < due || Interlocked.CompareExchange(ref nextSweep, now.Ticks + TimeSpan.TicksPerMinute, due) != due)
            return;
        foreach (var (old, _) in lobbies.Where(static entry => entry.Value.Empty >= LongestAbsence))
            lobbies.TryRemove(old, out _);
        foreach (var entry in own.Where(entry => !lobbies.ContainsKey(entry.Value)))
            own.TryRemove(entry);
    }

    public bool IsFromAnotherServer(string code) =>
        code.Trim().Length == MarkLength + CodeLength && !code.Trim().StartsWith(mark, StringComparison.OrdinalIgnoreCase);

    public Lobby? Find(string code) => lobbies.GetValueOrDefault(code.Trim());
}
