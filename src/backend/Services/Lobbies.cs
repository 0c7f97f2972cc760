using System.Collections.Concurrent;
using System.Security.Cryptography;
using Backend.Matches;

namespace Backend.Services;

/// <summary>The private rooms by their codes.</summary>
internal sealed class Lobbies(RunningMatches matches, TimeProvider clock)
{
    // Players leave their room for the battle and come back to it.
    static readonly TimeSpan Lifetime = TimeSpan.FromHours(2);

    // None that looks like another one.
    const string Letters = "ABCDEFGHJKLMNPQRSTUVWXYZ23456789";
    const int CodeLength = 6;

    readonly ConcurrentDictionary<string, (Lobby Lobby, DateTimeOffset Created)> lobbies = new(StringComparer.OrdinalIgnoreCase);

    public string Create(string version)
    {
        var now = clock.GetUtcNow();
        foreach (var (old, _) in lobbies.Where(entry => entry.Value.Created < now - Lifetime && entry.Value.Lobby.IsEmpty))
            lobbies.TryRemove(old, out _);

        string code;
        do code = RandomNumberGenerator.GetString(Letters, CodeLength);
        while (!lobbies.TryAdd(code, (new Lobby(version, matches), now)));
        return code;
    }

    public Lobby? Find(string code) => lobbies.TryGetValue(code.Trim(), out var entry) ? entry.Lobby : null;
}
