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
        bool hasFault = false;
        foreach (string map in args.Contains("--map") ? [options.map] : maps)
        {
            Console.WriteLine($"\n{map, -10}{string.Concat((args.Contains("--bots") ? options.bots : bots).Select(static bot => $"{bot, 10}"))}");
            foreach (string idea in options.plan != null ? [options.plan] : Plan.ideas)
            {
                Console.Write($"{idea, -10}");
                foreach (var bot in args.Contains("--bots") ? options.bots : bots)
                {
                    var one = options with { map = map, plan = idea, bots = [bot, bot] };
                    var reports = MatchesCommand.PlaySideBySide(one, isQuiet: true);
                    hasFault |= reports.Any(static report => report.faults.Count > 0);
                    Console.Write($"{100 * reports.Count(report => report.winner == one.OddSide(report.seed)) / reports.Count, 8} %");
                }
                Console.WriteLine();
            }
        }
        return hasFault ? 1 : 0;
    }
}
