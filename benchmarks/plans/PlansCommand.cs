using Orrery.Benchmarks.Matches;
using Orrery.Gameplay;

namespace Orrery.Benchmarks.Plans;

using Console = System.Console;

/// <summary>
/// How often somebody with a single idea beats the bots: <c>./bench plans --count 20 --map duel --bots hard expert --plan rush</c>, all maps, bots and ideas unless
/// some are named.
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
        foreach (string map in args.Contains("--map") ? [options.map] : maps)
        {
            Console.WriteLine($"\n{map, -10}{string.Concat(against.Select(static bot => $"{bot, 10}"))}");
            // All at once: who waited for the last match of each figure would wait half of the time.
            var matches = from idea in ideas from bot in against from one in (options with { map = map, plan = idea, bots = [bot, bot] }).Matches() select one;
            var reports = MatchWorkers.Play([.. matches]);
            foreach (string fault in reports.SelectMany(static report => report.faults).Distinct())
            {
                Console.Error.WriteLine(fault);
                hasFault = true;
            }
            foreach (var (idea, row) in ideas.Zip(reports.Chunk(options.count * against.Length)))
                Console.WriteLine(
                    $"{idea, -10}{string.Concat(row.Chunk(options.count).Select(matches => $"{100 * matches.Count(report => report.winner == (options with { plan = idea }).OddSide(report.seed)) / options.count, 8} %"))}"
                );
        }
        return hasFault ? 1 : 0;
    }
}
