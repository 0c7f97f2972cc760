namespace Orrery.Benchmarks.Online;

/// <summary>
/// What to prove: <c>./bench online --matches 10 --seconds 60 --delay 150 --jitter 50 --stalls 5</c>. Without any option, also all
/// kinds of trouble.
/// </summary>
sealed record OnlineOptions
{
    public const string known =
        "--matches N, --seconds N, --delay MS, --jitter MS, --stalls PERCENT, --cuts SECONDS, --loss PERCENT, --room, --kill, --troubles, --trouble NAME, --silences, --silence WORD";

    public int matches = 2;

    /// <summary>How long each match is played before one of the two gives up.</summary>
    public int seconds = 60;

    /// <summary>Milliseconds that everything takes on its way, and how much that varies.</summary>
    public int delay = 150,
        jitter = 50;

    /// <summary>In so many of a hundred cases the line stands still for half a second.</summary>
    public int stalls = 5;

    /// <summary>All connections with the server break after so many seconds, again and again; 0 for never.</summary>
    public int cuts;

    /// <summary>Of a hundred packets on the direct line between the players so many vanish. Without it they talk over the server only.</summary>
    public int? loss;

    /// <summary>One process of each match ends without a word.</summary>
    public bool kill;

    /// <summary>The two meet in a private room, and somebody watches them.</summary>
    public bool room;

    /// <summary>What befalls the matches, one after another.</summary>
    public Trouble[] troubles = [Trouble.None];

    public Trouble trouble;

    /// <summary>Which of the silences befall matches, by a word in their names; empty for all, null for none.</summary>
    public string? silences;

    /// <summary>Plays in this process, for another one that judges.</summary>
    public string? server;
    public string name = "";
    public bool givesUp;

    /// <summary>Which room to enter; empty for a new one.</summary>
    public string? code;

    /// <exception cref="FormatException">With what is wrong.</exception>
    public static OnlineOptions Read(string[] args)
    {
        var options = new OnlineOptions();
        if (args.Length == 0)
            options.troubles = Enum.GetValues<Trouble>();
        for (int i = 0; i < args.Length; i++)
        {
            string option = args[i];
            switch (option)
            {
                case "--kill":
                    options.kill = true;
                    break;
                case "--room":
                    options.room = true;
                    break;
                case "--troubles":
                    options.troubles = [.. Enum.GetValues<Trouble>().Where(static trouble => trouble != Trouble.None)];
                    break;
                case "--trouble":
                    options.trouble = Enum.TryParse(Next(), ignoreCase: true, out Trouble named)
                        ? named
                        : throw new FormatException($"--trouble knows {string.Join(", ", Enum.GetNames<Trouble>()).ToLowerInvariant()}.");
                    options.troubles = [named];
                    break;
                case "--silences":
                    options.silences = "";
                    break;
                case "--silence":
                    options.silences = Next();
                    break;
                case "--code":
                    options.code = Next();
                    break;
                case "--gives-up":
                    options.givesUp = true;
                    break;
                case "--server":
                    options.server = Next();
                    break;
                case "--name":
                    options.name = Next();
                    break;
                case "--matches":
                    options.matches = Number();
                    break;
                case "--seconds":
                    options.seconds = Number();
                    break;
                case "--delay":
                    options.delay = Number();
                    break;
                case "--jitter":
                    options.jitter = Number();
                    break;
                case "--stalls":
                    options.stalls = Number();
                    break;
                case "--cuts":
                    options.cuts = Number();
                    break;
                case "--loss":
                    options.loss = Number();
                    break;
                default:
                    throw new FormatException($"What does \"{option}\" mean? Known: {known}");
            }

            string Next() => ++i < args.Length ? args[i] : throw new FormatException($"{option} takes a value.");
            int Number() => int.TryParse(Next(), out int number) && number >= 0 ? number : throw new FormatException($"{option} takes a number.");
        }
        return options;
    }

    /// <summary>What the process of a single player has to know.</summary>
    public string[] ForPeer() =>
        [
            "--name",
            name,
            "--seconds",
            $"{seconds}",
            .. givesUp ? ["--gives-up"] : Array.Empty<string>(),
            .. trouble != Trouble.None ? ["--trouble", $"{trouble}"] : Array.Empty<string>(),
            .. code != null ? ["--code", code] : Array.Empty<string>(),
            .. loss is { } percent ? ["--loss", $"{percent}"] : Array.Empty<string>(),
        ];
}
