using System.Diagnostics;
using System.Globalization;

namespace Orrery.Benchmarks.Faults;

/// <summary>The machine sleeps for two minutes while the game runs.</summary>
static class Frozen
{
    const int seconds = 120;

    /// <summary>A match may catch up with some of what it has missed: 20 seconds.</summary>
    const int mostTicks = 600;

    /// <summary>Unless the machine is so busy that it took a good part of that before, too.</summary>
    const double longestAnswer = 5;

    const double mostTimesUsual = 3;

    public static readonly Trial[] all = [new("frozen", "frozen in a menu", InMenu), new("frozen", "frozen in a battle", InBattle)];

    static string InMenu(Place place)
    {
        using var game = place.Start();
        game.Reaches("MainScreen");
        double answer = UpgradeAfterSleep(game);
        game.Close();
        return $"an upgrade is answered {answer:F1} s after it woke";
    }

    static string InBattle(Place place)
    {
        using var game = place.Start();
        game.Reaches("MainScreen");
        game.Order("press Battle");
        game.Reaches("HUDScreen");
        long before = AskTick(game);
        double answer = UpgradeAfterSleep(game);
        Thread.Sleep(2000);
        long first = AskTick(game);
        Thread.Sleep(3000);
        long second = AskTick(game);
        game.Close();
        if (first - before > mostTicks)
            throw new FaultException($"the battle leapt from tick {before} to {first}");
        if (second <= first)
            throw new FaultException($"the battle stands still at tick {second}");
        return $"an upgrade is answered {answer:F1} s after it woke; the battle went from tick {before} to {first} and {second}";
    }

    /// <returns>After how many seconds it was answered.</returns>
    static double UpgradeAfterSleep(StartedGame game)
    {
        double usual = Upgrade(game);
        game.Signal("STOP");
        Thread.Sleep(TimeSpan.FromSeconds(seconds));
        game.Signal("CONT");
        double answer = Upgrade(game);
        return answer <= Math.Max(longestAnswer, usual * mostTimesUsual)
            ? answer
            : throw new FaultException($"an upgrade is answered {answer:F1} s after it woke, and took {usual:F1} s before");
    }

    static double Upgrade(StartedGame game)
    {
        long start = Stopwatch.GetTimestamp();
        game.Succeed("upgrade");
        return Stopwatch.GetElapsedTime(start).TotalSeconds;
    }

    static long AskTick(StartedGame game)
    {
        game.Order("tick");
        return long.Parse(game.Await("tick").Text, CultureInfo.InvariantCulture);
    }
}
