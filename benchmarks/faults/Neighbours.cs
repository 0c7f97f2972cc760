using System.Diagnostics;

namespace Orrery.Benchmarks.Faults;

/// <summary>What is around the game goes: the display, or another window that plays on the same folder.</summary>
static class Neighbours
{
    const double longestChange = 5;

    /// <summary>Unless the machine is so busy that everything takes longer.</summary>
    const double mostTimesUsual = 4;

    public static readonly Trial[] all =
    [
        new("neighbours", "the display ends", WithoutDisplay),
        new("neighbours", "two windows, the first closes", static place => TwoWindows(place, closesFirst: true)),
        new("neighbours", "two windows, the second closes", static place => TwoWindows(place, closesFirst: false)),
    ];

    static string WithoutDisplay(Place place)
    {
        var start = new ProcessStartInfo("Xvfb", ["-displayfd", "1", "-screen", "0", "640x360x24"])
        {
            RedirectStandardOutput = true,
            RedirectStandardError = true,
        };
        using var display = Process.Start(start)!;
        try
        {
            using var game = place.Start(("DISPLAY", $":{display.StandardOutput.ReadLine()}"));
            game.Reaches("MainScreen");
            game.Succeed("upgrade");
            display.Kill();
            if (game.Reaches("nothing") || !game.Read[^1].Contains("The display is gone", StringComparison.Ordinal))
                throw new FaultException($"no sentence says why it ended: {game.Read[^1]}");
            using var again = place.Start();
            return Trial.ExpectGoodEnd(again, game.Held!, "data");
        }
        finally
        {
            if (!display.HasExited)
                display.Kill();
        }
    }

    /// <summary>The one that is left plays on, whoever has started the server.</summary>
    static string TwoWindows(Place place, bool closesFirst)
    {
        long begin = Stopwatch.GetTimestamp();
        using var first = place.Start();
        first.Reaches("MainScreen");
        double usual = Stopwatch.GetElapsedTime(begin).TotalSeconds;
        using var second = place.Start();
        second.Reaches("MainScreen");
        first.Reaches("LoginScreen");
        var (gone, left) = closesFirst ? (first, second) : (second, first);
        gone.Close();
        begin = Stopwatch.GetTimestamp();
        if (!closesFirst)
            left.Reaches("MainScreen");
        while (!left.TrySucceed("upgrade"))
            Thread.Sleep(100);
        double change = Stopwatch.GetElapsedTime(begin).TotalSeconds;
        if (change > Math.Max(longestChange, usual * mostTimesUsual))
            throw new FaultException($"the other window plays on only after {change:F1} s");
        left.Close();
        return $"the other window plays on after {change:F1} s";
    }
}
