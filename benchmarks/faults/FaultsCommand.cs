using System.Collections.Concurrent;
using System.Diagnostics;
using Client;

namespace Orrery.Benchmarks.Faults;

using Console = System.Console;

/// <summary>
/// What can happen to a game on its player's machine: damaged files, a full disk, a clock that jumps, a long sleep, a sudden end.
/// Each trial starts the real game, and ends on the main screen with all that the player had, or in a sentence that names the file
/// and the remedy.
/// </summary>
static class FaultsCommand
{
    /// <summary>They wait more than they compute.</summary>
    const int atOnce = 3;

    static readonly Trial[] trials = [.. Frozen.all, .. Damages.all, .. Disks.all, .. Clocks.all, .. Kills.all, .. Neighbours.all, .. Untouched.all];

    /// <param name="words">Only the trials that are called so, or whose part is; none means all but long ones.</param>
    public static int Run(string[] words)
    {
        var chosen = trials.Where(trial =>
            words.Length == 0 ? !trial.IsLong : words.Any(word => word == trial.Part || trial.Name.Contains(word, StringComparison.Ordinal))
        );
        var waiting = new ConcurrentQueue<Trial>(chosen);
        if (waiting.IsEmpty)
        {
            Console.Error.WriteLine($"There is no such trial. Parts: {string.Join(", ", trials.Select(static trial => trial.Part).Distinct())}.");
            return 2;
        }
        using var folder = new PassingFolder();
        var first = new Place(Path.Combine(folder.path, "0"));
        first.Prepare(Path.Combine(folder.path, "sound"));
        int failed = 0;
        Parallel.For(
            0,
            Math.Min(atOnce, waiting.Count),
            new ParallelOptions { MaxDegreeOfParallelism = atOnce },
            i =>
            {
                var place = i == 0 ? first : new Place(Path.Combine(folder.path, $"{i}"));
                while (waiting.TryDequeue(out var trial))
                    if (!Passes(trial, place, first))
                        Interlocked.Increment(ref failed);
            }
        );
        Console.WriteLine(failed == 0 ? "Every start and every end was good." : $"{failed} went wrong.");
        return failed == 0 ? 0 : 1;
    }

    static bool Passes(Trial trial, Place place, Place first)
    {
        long start = Stopwatch.GetTimestamp();
        place.Renew(first);
        string end;
        bool isGood = true;
        try
        {
            end = trial.Play(place);
        }
        catch (FaultException fault)
        {
            (isGood, end) = (false, fault.Message);
        }
        if (trial.ChangesContent)
            place.RenewContent();
        Console.WriteLine($"{(isGood ? "good" : "BAD ")}  {trial.Name} ({Stopwatch.GetElapsedTime(start).TotalSeconds:F0} s): {end}");
        return isGood;
    }
}
