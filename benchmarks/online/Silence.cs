namespace Orrery.Benchmarks.Online;

/// <summary>What may come of a match in which lines were silent.</summary>
enum Ending
{
    /// <summary>It goes on until the second player gives up.</summary>
    GoesOn,

    /// <summary>Before that, by the first one's absence or his fallen hall.</summary>
    SecondWins,

    /// <summary>By the second one's absence.</summary>
    FirstWins,

    /// <summary>It counts for nobody.</summary>
    Nobody,
}

/// <summary>When nothing gets through to a player or from him, in seconds from the match's beginning.</summary>
/// <param name="endings">Those that are fair. There are several where a moment decides.</param>
sealed record Silence(string name, params Ending[] endings)
{
    // Who leaves within half a minute brings nobody trophies.
    const double start = 34;

    public (double from, double to)[] first { get; init; } = [];
    public (double from, double to)[] second { get; init; } = [];

    /// <summary>The first player still hears the others: only what he says is lost.</summary>
    public bool isOneWay { get; init; }

    /// <summary>The first player fights against a bot, and gives up at the end.</summary>
    public bool isAlone { get; init; }

    /// <summary>When the line of who watches is silent.</summary>
    public (double from, double to)[] watcher { get; init; } = [];

    /// <summary>The first player does nothing, and the times count from when his hall is about to fall.</summary>
    public bool hasFallingHall { get; init; }

    /// <summary>They meet in a private room, and somebody with a good line watches them.</summary>
    public bool isWatched { get; init; }

    /// <summary>The server has other content than the two.</summary>
    public bool isUnlikeServer { get; init; }

    /// <summary>The second player gives up then.</summary>
    public double end { get; init; } = 70;

    /// <summary>The second player's game is closed then.</summary>
    public double? closing { get; init; }

    public static IEnumerable<Silence> all { get; } =
    [
        One(5, Ending.GoesOn),
        One(13, Ending.GoesOn),
        One(14.5, Ending.GoesOn, Ending.SecondWins),
        One(20, Ending.SecondWins),
        Both(5, Ending.GoesOn),
        Both(13, Ending.GoesOn),
        Both(14.5, Ending.GoesOn, Ending.Nobody),
        Both(20, Ending.Nobody),
        new("one line twice, 13 s each", Ending.GoesOn) { first = [For(13), For(13, after: 17)] },
        new("both lines twice, 13 s each", Ending.GoesOn) { first = [For(13), For(13, after: 17)], second = [For(13), For(13, after: 17)] },
        new("both lines, one of them 5 s longer", Ending.GoesOn) { first = [For(13)], second = [For(18)] },
        new("both lines, one of them 15 s longer", Ending.FirstWins) { first = [For(13)], second = [For(28)] },
        new("one line, and the other one as it comes back", Ending.GoesOn) { first = [For(13)], second = [For(13, after: 12)] },
        Hall("one line while its hall falls, 13 s", Ending.SecondWins) with
        {
            first = [(0, 13)],
        },
        Hall("one line while its hall falls, 20 s", Ending.SecondWins) with
        {
            first = [(0, 20)],
        },
        Hall("one line while the other hall falls, 13 s", Ending.SecondWins) with
        {
            second = [(0, 13)],
        },
        Hall("both lines while a hall falls, 13 s", Ending.SecondWins) with
        {
            first = [(0, 13)],
            second = [(0, 13)],
        },
        Hall("both lines while a hall falls, 20 s", Ending.Nobody) with
        {
            first = [(0, 20)],
            second = [(0, 20)],
        },
        One(20, Ending.SecondWins) with
        {
            name = "one line, 20 s, watched",
            isWatched = true,
        },
        Both(13, Ending.GoesOn) with
        {
            name = "both lines, 13 s, watched",
            isWatched = true,
        },
        Both(20, Ending.Nobody) with
        {
            name = "both lines, 20 s, watched",
            isWatched = true,
        },
        One(13, Ending.GoesOn) with
        {
            name = "one line, 13 s, one way",
            isOneWay = true,
        },
        One(20, Ending.SecondWins) with
        {
            name = "one line, 20 s, one way",
            isOneWay = true,
        },
        // What he has done meanwhile counts for its own time, or he would be called a liar.
        One(90, Ending.SecondWins) with
        {
            name = "one line, 90 s, against a bot",
            isAlone = true,
            end = 150,
        },
        new("one line, twice within 100 s, against a bot", Ending.SecondWins)
        {
            first = [For(60), For(30, after: 62)],
            isAlone = true,
            end = 150,
        },
        new("the line of who watches, 13 s and 25 s", Ending.GoesOn) { isWatched = true, watcher = [(10, 23), (30, 55)] },
        One(13, Ending.GoesOn) with
        {
            name = "one line, 13 s, on a server of another version",
            isUnlikeServer = true,
        },
        One(20, Ending.SecondWins) with
        {
            name = "one line, 20 s, on a server of another version",
            isUnlikeServer = true,
        },
        Both(20, Ending.Nobody) with
        {
            name = "both lines, 20 s, on a server of another version",
            isUnlikeServer = true,
        },
        One(20, Ending.GoesOn) with
        {
            name = "one line, 20 s, while the other player gives up",
            end = start + 4,
        },
        One(10, Ending.FirstWins) with
        {
            name = "one line, 10 s, while the other game is closed",
            closing = start + 4,
        },
        One(25, Ending.Nobody) with
        {
            name = "one line, 25 s, while the other game is closed",
            closing = start + 4,
        },
    ];

    static Silence One(double seconds, params Ending[] endings) => new($"one line, {seconds} s", endings) { first = [For(seconds)] };

    static Silence Both(double seconds, params Ending[] endings) =>
        new($"both lines, {seconds} s", endings) { first = [For(seconds)], second = [For(seconds)] };

    static Silence Hall(string name, params Ending[] endings) => new(name, endings) { hasFallingHall = true, end = 0 };

    static (double from, double to) For(double seconds, double after = 0) => (start + after, start + after + seconds);
}
