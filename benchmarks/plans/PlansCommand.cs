using Orrery.Benchmarks.Matches;
using Orrery.Gameplay;

namespace Orrery.Benchmarks.Plans;

using Console = System.Console;

/// <summary>
/// How often somebody with a single idea beats the bots: <c>./bench plans --count 40 --most 200 --map duel --bots hard expert --plan rush</c>, all maps, bots and
/// ideas unless some are named. Fails when one wins too often.
/// </summary>
static class PlansCommand
{
    static readonly string[] maps = ["duel", "shallows", "narrows", "crossing"];
    static readonly AIComplexity[] bots = [AIComplexity.Easy, AIComplexity.Normal, AIComplexity.Hard, AIComplexity.Expert];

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
        var against = args.Contains("--bots") ? options.bots : bots;
        string[] ideas = options.plan != null ? [options.plan] : [.. Plan.ideas.Keys];
        bool hasFault = false;
        foreach (string map in args.Contains("--map") && options.map != "all" ? [options.map] : maps)
        {
            Console.WriteLine($"\n{map, -10}{string.Concat(against.Select(static bot => $"{bot, 16}"))}");
            List<Trial> trials = [.. from idea in ideas from bot in against select new Trial(options with { map = map, plan = idea, bots = [bot, bot] })];
            for (var open = trials; open.Count > 0; open = trials.FindAll(trial => trial.isClose && trial.count < options.most))
            {
                // All at once: who waited for the last match of each figure would wait half of the time.
                var reports = MatchWorkers.Play([.. open.SelectMany(static trial => trial.NextMatches())]);
                foreach (string fault in reports.SelectMany(static report => report.faults).Distinct())
                {
                    Console.Error.WriteLine(fault);
                    hasFault = true;
                }
                foreach (var (trial, played) in open.Zip(reports.Chunk(options.count)))
                    trial.Add(played);
            }
            foreach (var row in trials.Chunk(against.Length))
                Console.WriteLine($"{row[0].idea, -10}{string.Concat(row.Select(static trial => $"{trial, 16}"))}");
            hasFault |= trials.Exists(static trial => trial.isOver);
        }
        return hasFault ? 1 : 0;
    }

    /// <summary>One idea against one kind of bots on one map.</summary>
    sealed class Trial(MatchOptions options)
    {
        int wins;

        public int count { get; private set; }
        public string? idea => options.plan;

        double share => (double)wins / count;

        /// <summary>Somebody with a single idea may win so often.</summary>
        double limit =>
            options.bots[0] switch
            {
                AIComplexity.Hard => 0.45,
                AIComplexity.Expert => 0.3,
                _ => 1.0,
            };

        public bool isOver => share >= limit;

        /// <summary>More matches could change the verdict.</summary>
        public bool isClose => limit < 1.0 && Math.Abs(share - limit) < 2.0 * Math.Sqrt(limit * (1.0 - limit) / count);

        public IEnumerable<MatchOptions> NextMatches() => (options with { seed = options.seed + count }).Matches();

        public void Add(MatchReport[] reports)
        {
            count += reports.Length;
            wins += reports.Count(report => report.winner == options.OddSide(report.seed));
        }

        public override string ToString() => $"{100.0 * share:0} % of {count}{(isOver ? " !" : "  ")}";
    }
}
