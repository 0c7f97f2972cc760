using System.Globalization;

namespace Orrery.Benchmarks.Faults;

/// <summary>The player is called away from the main screen, and comes back for a battle.</summary>
static class Untouched
{
    /// <summary>Until then it still fills its caches, and the compiler improves methods.</summary>
    const int minutesToSettle = 10;

    const int mostMegabytesMore = 10;

    const double longestAnswer = 0.25;

    static readonly int minutes = int.Parse(Environment.GetEnvironmentVariable("MINUTES") ?? "30", CultureInfo.InvariantCulture);

    public static readonly Trial[] all = [new("untouched", "untouched on the main screen", Play, IsLong: true)];

    static string Play(Place place)
    {
        using var game = place.Start(("SIZE", "1280x720"));
        game.Reaches("MainScreen");
        var megabytes = new List<int>();
        for (int minute = 1, pictures = 0; minute <= minutes; minute++)
        {
            Thread.Sleep(TimeSpan.FromMinutes(1));
            game.Order("state");
            int[] state = [.. game.Await("state").Text.Split(' ').Select(int.Parse)];
            megabytes.Add(state[0]);
            System.Console.WriteLine($"minute {minute}: {state[0]} MB, {state[1] - pictures} pictures, {state[2]} s of processor time");
            if (state[1] == pictures)
                throw new FaultException($"the picture stands still since minute {minute - 1}");
            pictures = state[1];
        }
        game.Order("click Battle");
        double answer = double.Parse(game.Await("pressed").Text, CultureInfo.InvariantCulture);
        game.Reaches("HUDScreen");
        game.Close();
        int settled = megabytes[Math.Min(minutesToSettle, minutes) - 1],
            more = megabytes[^1] - settled;
        if (more > mostMegabytesMore)
            throw new FaultException($"after minute {minutesToSettle} it took {more} MB more");
        if (answer > longestAnswer)
            throw new FaultException($"the first press was seen after {answer:F2} s");
        return $"{megabytes[^1]} MB, {more} more than after {minutesToSettle} minutes; the first press was seen after {answer:F2} s";
    }
}
