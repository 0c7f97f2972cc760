using System.Collections.Concurrent;
using System.Security.Cryptography;
using System.Text;
using Backend.Matches;

namespace Backend.Services;

/// <summary>The private rooms by their codes.</summary>
internal sealed class Lobbies(RunningMatches matches, LocalBackendOptions options, TimeProvider clock)
{
    // Players leave their room for the battle and come back to it.
    static readonly TimeSpan Lifetime = TimeSpan.FromHours(2);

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

    readonly ConcurrentDictionary<string, (Lobby Lobby, DateTimeOffset Created)> lobbies = new(StringComparer.OrdinalIgnoreCase);

    public string Create(string version)
    {
        var now = clock.GetUtcNow();
        foreach (var (old, _) in lobbies.Where(entry => entry.Value.Created < now - Lifetime && entry.Value.Lobby.IsEmpty))
            lobbies.TryRemove(old, out _);

        string code;
        do code = mark + RandomNumberGenerator.GetString(Letters, CodeLength);
        while (!lobbies.TryAdd(code, (new Lobby(version, matches), now)));
        return code;
    }

    public bool IsFromAnotherServer(string code) =>
        code.Trim().Length == MarkLength + CodeLength && !code.Trim().StartsWith(mark, StringComparison.OrdinalIgnoreCase);

    public Lobby? Find(string code) => lobbies.TryGetValue(code.Trim(), out var entry) ? entry.Lobby : null;
}
