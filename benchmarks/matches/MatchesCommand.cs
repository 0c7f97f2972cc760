using System.Diagnostics;
using System.Globalization;
using System.Text.Json;

namespace Orrery.Benchmarks.Matches;

using Console = System.Console;

/// <summary>Plays seeded matches between bots. Fails when one throws, has no result, or ends differently when its ticks are simulated again.</summary>
static class MatchesCommand
{
    const string reportMark = "report ";

    public static int Run(string[] args)
    {
        MatchOptions options;
        try
        {
            options = MatchOptions.Read(args);
        }
        catch (FormatException e)
        {
            Console.Error.WriteLine(e.Message);
            return 2;
        }
        if (!options.isWorker)
            return Summarize(PlaySideBySide(options), options);
        for (int i = 0; i < options.count; i++)
            Console.WriteLine(reportMark + JsonSerializer.Serialize(new MatchRun(options, options.seed + i).Play()));
        return 0;
    }

    /// <summary>A process has one battle at a time, so each worker is one; it takes the next match when it has ended one.</summary>
    static List<MatchReport> PlaySideBySide(MatchOptions options)
    {
        var reports = new List<MatchReport>();
        int next = 0;
        var workers = Enumerable
            .Range(0, Math.Min(options.processes, options.count))
            .Select(_ =>
                Task.Run(() =>
                {
                    // Several at a time: the first match of a process is slow.
                    int most = Math.Max(1, options.count / (options.processes * 3));
                    while (Interlocked.Add(ref next, most) - most is var first && first < options.count)
                        foreach (var report in PlayInWorker(options, options.seed + first, Math.Min(most, options.count - first)))
                            lock (reports)
                            {
                                reports.Add(report);
                                Console.WriteLine(report);
                            }
                })
            )
            .ToArray();
        Task.WaitAll(workers);
        return reports;
    }

    static IEnumerable<MatchReport> PlayInWorker(MatchOptions options, int first, int count)
    {
        using var worker = Process.Start(
            new ProcessStartInfo(Environment.ProcessPath!, options.ForWorker(first, count)) { RedirectStandardOutput = true, RedirectStandardError = true }
        )!;
        worker.ErrorDataReceived += static (_, _) => { };
        worker.BeginErrorReadLine();
        int reported = 0;
        while (worker.StandardOutput.ReadLine() is { } line)
        {
            if (!line.StartsWith(reportMark, StringComparison.Ordinal))
                continue;
            reported++;
            yield return JsonSerializer.Deserialize<MatchReport>(line[reportMark.Length..])!;
        }
        worker.WaitForExit();
        for (; reported < count; reported++)
            yield return new MatchReport { seed = first + reported, faults = { $"The process ended with code {worker.ExitCode}." } };
    }

    static int Summarize(List<MatchReport> reports, MatchOptions options)
    {
        var decided = reports.Where(static report => report.winner >= 0).ToList();
        double[] minutes = [.. decided.Select(static report => report.minutes).Order()];
        Console.WriteLine();
        Console.WriteLine($"{reports.Count} matches on {options.map}, {string.Join(" against ", options.bots)}");
        if (minutes.Length > 0)
            Write($"length      {minutes[0]:0.0} to {minutes[^1]:0.0} minutes, half of them below {minutes[minutes.Length / 2]:0.0}");
        Write(
            $"wins        {string.Join(", ", Enumerable.Range(1, reports.Max(static report => report.players.Length)).Select(player => $"player {player}: {Share(report => report.winner == player)}"))}, draws: {Share(static report => report.winner == 0)}"
        );
        if (options.OddSide(options.seed) != 0)
            Write(
                $"{(options.hasRush ? "rush        wins" : $"without     {options.without}")}: {Share(report => report.winner == options.OddSide(report.seed))}"
            );
        Write($"comebacks   {Share(static report => report.isComeback)}");
        Write(
            $"all bots    8 kinds: {ShareOfPlayers(static player => player.kinds >= 8)}, a clam: {ShareOfPlayers(static player => player.clams > 0)}, a zone: {ShareOfPlayers(static player => player.zones > 0)}"
        );
        Write($"speed       {reports.Average(static report => report.millisecondsPerTick):0.00} ms a tick");
        int faulty = reports.Count(static report => report.faults.Count > 0 || report.winner < 0);
        Write($"{(faulty == 0 ? "No match had a fault." : $"{faulty} matches had faults or no result.")}");
        return faulty == 0 ? 0 : 1;

        static void Write(FormattableString line) => Console.WriteLine(line.ToString(CultureInfo.InvariantCulture));
        string Share(Func<MatchReport, bool> test) => $"{100 * reports.Count(test) / reports.Count} %";
        string ShareOfPlayers(Func<MatchReport.PlayerReport, bool> test)
        {
            var players = reports.SelectMany(static report => report.players).ToList();
            return $"{100 * players.Count(test) / Math.Max(1, players.Count)} %";
        }
    }
}
