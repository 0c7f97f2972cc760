using System.Diagnostics;

namespace Orrery.Benchmarks.Faults;

/// <summary>What is around the game goes, and may come back: display, sound, network, or another window that plays on the same folder.</summary>
static class Neighbours
{
    const double longestChange = 5;

    /// <summary>Unless the machine is so busy that everything takes longer.</summary>
    const double mostTimesUsual = 4;

    const int secondsWithoutNetwork = 20;

    public static readonly Trial[] all =
    [
        new("neighbours", "the display ends", WithoutDisplay),
        new("neighbours", "the sound device comes and goes", SoundOnAndOff),
        new("neighbours", "the network goes for a while", NetworkOffAndOn),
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

    /// <summary>First there is none, and twice it goes during a battle.</summary>
    static string SoundOnAndOff(Place place)
    {
        if (!SoundServer.isInstalled)
            return "not tried, since there is no sound server here; the package pulseaudio has one";
        string folder = Path.Combine(place.Folder, "sound-server");
        using var game = place.Start(("XDG_RUNTIME_DIR", folder));
        game.Reaches("MainScreen");
        game.Order("press Battle");
        game.Reaches("HUDScreen");
        for (int i = 0; i < 2; i++)
        {
            using var server = new SoundServer(folder);
            if (!server.IsPlayedTo(within: TimeSpan.FromSeconds(30)))
                throw new FaultException($"the game stays silent when a device comes for time {i + 1}");
        }
        game.Succeed("upgrade");
        game.Close();
        return "heard each time, and the battle went on";
    }

    /// <summary>The game has a network of its own here, and its server answers on it as one elsewhere would.</summary>
    static string NetworkOffAndOn(Place place)
    {
        if (!Environment.IsPrivilegedProcess || !OperatingSystem.IsLinux())
            return "not tried, since only root may switch a network off";
        using var game = new StartedGame(place.Game, place.Data, ["unshare", "--net", "sh", "-c", "ip link set lo up && exec \"$@\"", "game"]);
        game.Reaches("MainScreen");
        Switch("down");
        game.Order("upgrade");
        Thread.Sleep(TimeSpan.FromSeconds(secondsWithoutNetwork));
        Switch("up");
        long begin = Stopwatch.GetTimestamp();
        while (!game.TrySucceed("upgrade"))
            Thread.Sleep(100);
        double change = Stopwatch.GetElapsedTime(begin).TotalSeconds;
        game.Close();
        return $"the game plays on {change:F1} s after it is back. {string.Join(" / ", game.Read)}";

        void Switch(string state) => Process.Start("nsenter", ["--net", $"--target={game.Id}", "ip", "link", "set", "lo", state]).WaitForExit();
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
