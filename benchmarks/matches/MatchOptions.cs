using Orrery.Benchmarks.Plans;
using Orrery.Gameplay;

namespace Orrery.Benchmarks.Matches;

/// <summary>What to play: <c>./bench matches --count 200 --seed 1 --map duel --bots normal hard</c>.</summary>
sealed record MatchOptions
{
    public const string known =
        "--count N, --most N, --seed N, --map NAME or all, --bots LEVEL LEVEL, --extras, --without CARD, --mixed, --raised LEVELS, --plan IDEA, --hesitation PERCENT, --rewind TICKS, --course, --census, --processes N";

    public int count = 20;

    /// <summary>Of <see cref="PlansCommand"/>: where <see cref="count"/> matches leave a doubt, so many are played.</summary>
    public int most;

    /// <summary>Of the first match; the others follow.</summary>
    public int seed = 1;

    /// <summary>"all": one after the other those that matches are played on.</summary>
    public string map = "duel";

    /// <summary>For the players in their order; the last one is taken for the rest.</summary>
    public AIComplexity[] bots = [AIComplexity.Normal, AIComplexity.Normal];

    /// <summary>After each tick so many are taken back and simulated again, and both outcomes compared. Then the match is played straight on.</summary>
    public int rewind;

    /// <summary>Cards have levels and perks, and players elixirs, by chance.</summary>
    public bool hasExtras;

    /// <summary>One side has no such card: in odd matches the first one, in even ones the second.</summary>
    public string? without;

    /// <summary>Each side draws a deck of its own, which tells what each fighter is worth.</summary>
    public bool isMixed;

    /// <summary>One side is no bot but somebody with one idea, see <see cref="Plan"/>. The sides change as with <see cref="without"/>.</summary>
    public string? plan;

    /// <summary>One side has improved four of its fighters by so many levels. The sides change as with <see cref="without"/>.</summary>
    public int? raised;

    /// <summary>Of the second player's bot, or of the one that a plan meets. See <see cref="AICreate.hesitation"/>.</summary>
    public int hesitation;

    /// <summary>Tells each half minute what the sides have.</summary>
    public bool isTold;

    /// <summary>Lists the components that no match has had, and why, on all maps and the lessons.</summary>
    public bool isCounted;

    /// <summary>So many matches run side by side.</summary>
    public int processes = Math.Max(1, Environment.ProcessorCount - 1);

    /// <summary>Plays in this process and writes reports for another one.</summary>
    public bool isWorker;

    public AIComplexity BotOf(int player) => bots[Math.Min(player, bots.Length) - 1];

    /// <exception cref="FormatException">With what is wrong.</exception>
    public static MatchOptions Read(string[] args)
    {
        var options = new MatchOptions();
        for (int i = 0; i < args.Length; i++)
        {
            string name = args[i];
            string[] values = [.. args.Skip(i + 1).TakeWhile(static value => !value.StartsWith("--", StringComparison.Ordinal))];
            i += values.Length;
            switch (name)
            {
                case "--count":
                    options.count = Number();
                    break;
                case "--most":
                    options.most = Number();
                    break;
                case "--seed":
                    options.seed = Number();
                    break;
                case "--rewind":
                    options.rewind = Number();
                    break;
                case "--hesitation":
                    options.hesitation = Number();
                    break;
                case "--processes":
                    options.processes = Math.Max(1, Number());
                    break;
                case "--map":
                    options.map = One();
                    break;
                case "--raised":
                    options.raised = Number();
                    break;
                case "--without":
                    options.without = One();
                    break;
                case "--course" when values.Length == 0:
                    options.isTold = true;
                    break;
                case "--worker":
                    options.isWorker = true;
                    break;
                case "--plan":
                    options.plan = One();
                    if (!Plan.ideas.ContainsKey(options.plan))
                        throw new FormatException($"There is no plan \"{options.plan}\". Known: {string.Join(", ", Plan.ideas.Keys)}.");
                    break;
                case "--census" when values.Length == 0:
                    (options.isCounted, options.hasExtras, options.map) = (true, true, "all");
                    break;
                case "--mixed" when values.Length == 0:
                    options.isMixed = true;
                    break;
                case "--extras":
                    options.hasExtras = true;
                    break;
                case "--bots" when values.Length > 0:
                    options.bots = Array.ConvertAll(
                        values,
                        static value =>
                            Enum.TryParse<AIComplexity>(value, ignoreCase: true, out var level)
                                ? level
                                : throw new FormatException($"There is no bot \"{value}\". Known: easy, normal, hard, expert.")
                    );
                    break;
                default:
                    throw new FormatException($"What does \"{name}\" mean? Known: {known}");
            }

            string One() => values.Length == 1 ? values[0] : throw new FormatException($"{name} takes one value.");
            int Number() => int.TryParse(One(), out int number) && number >= 0 ? number : throw new FormatException($"{name} takes a number.");
        }
        return options;
    }

    /// <summary>The side that plays otherwise; 0 when both play alike.</summary>
    public int OddSide(int seed) => without == null && plan == null && raised == null ? 0 : 2 - seed % 2;

    /// <summary>Each match by itself.</summary>
    public IEnumerable<MatchOptions> Matches() => Enumerable.Range(seed, count).Select(one => this with { seed = one });

    /// <summary>Those that a worker needs for the match of this seed.</summary>
    public string[] ToArguments() =>
        [
            .. isCounted ? (string[])["--census"] : [],
            "--seed",
            $"{seed}",
            "--map",
            map,
            "--rewind",
            $"{rewind}",
            "--hesitation",
            $"{hesitation}",
            "--bots",
            .. bots.Select(static bot => $"{bot}"),
            .. hasExtras ? (string[])["--extras"] : [],
            .. isMixed ? (string[])["--mixed"] : [],
            .. plan != null ? (string[])["--plan", plan] : [],
            .. isTold ? (string[])["--course"] : [],
            .. raised is { } levels ? (string[])["--raised", $"{levels}"] : [],
            .. without != null ? (string[])["--without", without] : [],
        ];
}
