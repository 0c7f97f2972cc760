using System.Reflection;
using Backend.Benchmarks;
using Hollin;
using Hollin.Benchmarks;
using Orrery.Benchmarks.Career;
using Orrery.Benchmarks.Duels;
using Orrery.Benchmarks.Faults;
using Orrery.Benchmarks.Fit;
using Orrery.Benchmarks.Idle;
using Orrery.Benchmarks.Liars;
using Orrery.Benchmarks.Matches;
using Orrery.Benchmarks.Online;
using Orrery.Benchmarks.Openings;
using Orrery.Benchmarks.Plans;
using Orrery.Benchmarks.Presses;
using Orrery.Benchmarks.Visits;
using Orrery.Benchmarks.Year;

// Started by "faults", with the game's own log.
if (args is [OrderedGame.command, var dataFolder])
    return OrderedGame.Run(dataFolder);

// They play the game for minutes or hours.
(string Name, string Options, string What, Func<string[], int> Run)[] plays =
[
    ("matches", $"[{MatchOptions.known}]", "lets bots fight each other, and tells who wins and why", MatchesCommand.Run),
    ("plans", $"[{MatchOptions.known}]", "lets people of a single idea fight bots", PlansCommand.Run),
    (
        "career",
        "[--battles N] [--careers N] [--player NAME] [--rating N] [--processes N]",
        "plays the first battles of new players, against the bots they would meet",
        CareerCommand.Run
    ),
    ("duels", "[--count N] [--abilities]", "lets fighters of equal price meet, and asks whether the advice about them is true", DuelsCommand.Run),
    ("year", "[SEED] [--keep DAY FOLDER]", "lives a year of a player who comes each day", YearCommand.Run),
    ("presses", "[PRESSES] [SEED]", "presses at random through all screens, on accounts in odd states", PressesCommand.Run),
    ("openings", "[SCREEN ...]", "tells what the longest frames of opening screens are made of", OpeningsCommand.Run),
    ("idle", "[SCENE ... or all]", "leaves screens alone, and tells what they cost", IdleCommand.Run),
    ("fit", "FOLDER [WIDTHxHEIGHT ...] [SCENE ...]", "takes pictures of screens in windows of several sizes, and looks for what doesn't fit", FitCommand.Run),
    ("visits", "[BATTLES [whole]]", "goes into battles and home again, and watches the memory", VisitsCommand.Run),
    ("faults", "[TRIAL ...]", "damages the game's files, disk, clock, display and line, and starts it each time", FaultsCommand.Run),
    ("online", $"[{OnlineOptions.known}]", "lets two games meet over a bad line", OnlineCommand.Run),
    ("liars", "[TRIES], or direct [MATCHES [SEED]]", "tries to deceive a server in every way", LiarsCommand.Run),
    ("siege", "[--clients N] [--seconds N]", "lets a thousand guests misbehave on a server", SiegeCommand.Run),
    ("crowd", "[--players N] [--seconds N]", "lets two hundred people fight on a server at once", CrowdCommand.Run),
    ("rush", "[--matches N] [--seconds N] [--referees N]", "lets five hundred matches end within a minute", RushCommand.Run),
];

// Every public static class called NameBench with a Run(TextWriter) is a benchmark called "name".
var benches = new SortedDictionary<string, MethodInfo>();
foreach (var type in Assembly.GetExecutingAssembly().GetExportedTypes())
    if (type.Name.EndsWith("Bench", StringComparison.Ordinal) && type.GetMethod("Run", [typeof(TextWriter)]) is { IsStatic: true } run)
        benches[type.Name[..^"Bench".Length].ToLowerInvariant()] = run;

string[] usual = [.. benches.Keys.Where(name => !benches[name].IsDefined(typeof(OnRequestAttribute)))];

Log.handler = new QuietLog(Log.handler);
if (args is ["referee"])
    return Client.RefereeWorker.Run();
if (args is ["--help" or "-h", ..])
{
    Console.WriteLine($"./bench measures all of these in some ten minutes, ./bench NAME ... some of them:\n  {string.Join(", ", usual)}");
    Console.WriteLine($"\nOnly by name:\n  {string.Join(", ", benches.Keys.Except(usual))}");
    Console.WriteLine("\nOthers play the game for minutes or hours, and fail when something is wrong. ./bench NAME --help lists their options:");
    foreach (var (name, _, what, _) in plays)
        Console.WriteLine($"  {name, -10}{what}");
    return 0;
}
if (Array.Find(plays, play => play.Name == args.FirstOrDefault()) is { Run: { } play } known)
{
    if (!args.Contains("--help") && !args.Contains("-h"))
        return play(args[1..]);
    Console.WriteLine($"./bench {known.Name} {known.Options}\n{known.What}");
    return 0;
}
string[] wanted = args.Length > 0 ? args : usual;
if (args.Length == 0)
    Console.WriteLine($"All {wanted.Length} benchmarks, which takes some ten minutes. ./bench NAME measures one: {string.Join(", ", wanted)}.");
foreach (string name in wanted)
{
    if (!benches.TryGetValue(name, out var run))
    {
        Console.Error.WriteLine(
            $"There is no benchmark \"{name}\".{Spelling.Hint(name, benches.Keys.Concat(plays.Select(static play => play.Name)))} ./bench --help lists them."
        );
        return 2;
    }
    Console.WriteLine($"== {name}");
    run.Invoke(null, [Console.Out]);
}
return 0;
