using System.Reflection;
using Hollin;
using Hollin.Benchmarks;

// Started by "faults", with the game's own log.
if (args is [Orrery.Benchmarks.Faults.OrderedGame.command, var dataFolder])
    return Orrery.Benchmarks.Faults.OrderedGame.Run(dataFolder);

// "matches" plays bots against each other, "plans" people of one idea against bots, "online" two games over a server,
// "liars" tries to deceive a server, "visits" goes into battles and home, "openings" opens screens, "year" lives a year, "faults" damages a game's files,
// "fit" looks at screens in windows of several sizes, "idle" leaves them alone; they have options of their own.
// "duels" lets fighters of equal price meet, and asks whether the advice about them is true.
// "presses" presses at random on accounts in odd states.
// "career" plays the first battles of new players against the bots that they would meet.
// "siege" lets a thousand guests misbehave on a server, "crowd" lets two hundred fight there.
// Every public static class called NameBench with a Run(TextWriter) is a benchmark called "name".
var benches = new SortedDictionary<string, MethodInfo>();
foreach (var type in Assembly.GetExecutingAssembly().GetExportedTypes())
    if (type.Name.EndsWith("Bench", StringComparison.Ordinal) && type.GetMethod("Run", [typeof(TextWriter)]) is { IsStatic: true } run)
        benches[type.Name[..^"Bench".Length].ToLowerInvariant()] = run;

Log.handler = new QuietLog(Log.handler);
if (args is ["matches", .. var matches])
    return Orrery.Benchmarks.Matches.MatchesCommand.Run(matches);
if (args is ["online", .. var online])
    return Orrery.Benchmarks.Online.OnlineCommand.Run(online);
if (args is ["liars", .. var liars])
    return Orrery.Benchmarks.Liars.LiarsCommand.Run(liars);
if (args is ["referee"])
    return Client.RefereeWorker.Run();
if (args is ["openings", .. var screens])
    return Orrery.Benchmarks.Openings.OpeningsCommand.Run(screens);
if (args is ["idle", .. var untouched])
    return Orrery.Benchmarks.Idle.IdleCommand.Run(untouched);
if (args is ["plans", .. var plans])
    return Orrery.Benchmarks.Plans.PlansCommand.Run(plans);
if (args is ["duels", .. var duels])
    return Orrery.Benchmarks.Duels.DuelsCommand.Run(duels);
if (args is ["career", .. var careers])
    return Orrery.Benchmarks.Career.CareerCommand.Run(careers);
if (args is ["fit", .. var windows])
    return Orrery.Benchmarks.Fit.FitCommand.Run(windows);
if (args is ["year", .. var seeds])
    return Orrery.Benchmarks.Year.YearCommand.Run(seeds);
if (args is ["presses", .. var presses])
    return Orrery.Benchmarks.Presses.PressesCommand.Run(presses);
if (args is ["faults", .. var damages])
    return Orrery.Benchmarks.Faults.FaultsCommand.Run(damages);
if (args is ["siege", .. var siege])
    return Backend.Benchmarks.SiegeCommand.Run(siege);
if (args is ["crowd", .. var crowd])
    return Backend.Benchmarks.CrowdCommand.Run(crowd);
if (args is ["visits", .. var visits])
    return Orrery.Benchmarks.Visits.VisitsCommand.Run(visits);
string[] wanted = args.Length > 0 ? args : [.. benches.Keys.Where(name => !benches[name].IsDefined(typeof(OnRequestAttribute)))];
if (args.Length == 0)
    Console.WriteLine($"All {wanted.Length} benchmarks, which takes some ten minutes. ./bench NAME measures one: {string.Join(", ", wanted)}.");
foreach (string name in wanted)
{
    if (!benches.TryGetValue(name, out var run))
    {
        Console.Error.WriteLine(
            $"There is no benchmark \"{name}\". Known: career, crowd, duels, faults, fit, idle, liars, matches, online, openings, plans, presses, siege, visits, year, {string.Join(", ", benches.Keys)}."
        );
        return 2;
    }
    Console.WriteLine($"== {name}");
    run.Invoke(null, [Console.Out]);
}
return 0;
