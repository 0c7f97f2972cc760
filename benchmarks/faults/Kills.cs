namespace Orrery.Benchmarks.Faults;

/// <summary>The game dies at any moment: while it starts, in the middle of upgrades, purchases and claims, and while it closes.</summary>
static class Kills
{
    const int starts = 50,
        perTrial = 10;

    const double longestStart = 4,
        longestLife = 0.5,
        longestClosing = 0.4;

    public static readonly Trial[] all =
    [
        .. Enumerable.Range(1, starts / perTrial).Select(static i => new Trial("kills", $"killed {perTrial} times ({i})", Play)),
    ];

    static string Play(Place place)
    {
        var held = place.Sound;
        (string? deed, bool isDone) open = (null, false);
        var moments = new List<string>();
        for (int i = 0; i <= perTrial; i++)
        {
            using var game = place.Start();
            if (i < perTrial && i % 5 == 0)
            {
                Wait(longestStart);
                moments.Add("starting");
                continue;
            }
            if (!game.Reaches("MainScreen"))
                throw new FaultException($"after {string.Join(", ", moments)} it didn't start: {string.Join(' ', game.Read)}");
            Compare(held, game.AskHoldings(), open, moments);
            if (i < perTrial)
            {
                game.Order("live");
                game.Await("begins");
                Wait(longestLife);
            }
            if (i % 5 == 4)
            {
                game.Signal("TERM");
                Wait(longestClosing);
            }
            game.Kill();
            (held, open) = (game.Held!, (game.Begun, game.IsDone));
            moments.Add($"{(i % 5 == 4 ? "closing, " : "")}{game.Begun ?? "between two deeds"}");
        }
        return string.Join("; ", moments.SkipLast(1));
    }

    /// <summary>What was under way has happened as a whole or not at all; what was answered has happened.</summary>
    static void Compare(Holdings before, Holdings after, (string? Deed, bool IsDone) open, List<string> moments)
    {
        var changes = before.ChangesTo(after);
        bool isWhole = open.Deed != null && Deed.all.First(deed => deed.Name == open.Deed).IsWhole(changes);
        if (changes.Count == 0 ? open.IsDone : !isWhole)
            throw new FaultException($"killed at {moments[^1]}, the player has other things than before: {string.Join(", ", changes.Take(4))}");
    }

    static void Wait(double mostSeconds) => Thread.Sleep(TimeSpan.FromSeconds(Random.Shared.NextDouble() * mostSeconds));
}
