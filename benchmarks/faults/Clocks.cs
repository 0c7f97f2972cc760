namespace Orrery.Benchmarks.Faults;

/// <summary>The machine's clock is set while the game runs, and stays wrong for a start or two.</summary>
static class Clocks
{
    public static readonly Trial[] all = [Of("forward by five days", 5), Of("back by five days", -5), Of("forward by a year", 365), Of("back by a year", -365)];

    static Trial Of(string name, int days) => new("clock", $"the clock is set {name}", place => Play(place, days));

    static string Play(Place place, int days)
    {
        // Time that passes is left alone, as the system does.
        string offset = Path.Combine(place.Folder, "clock");
        (string, string)[] clock =
        [
            ("LD_PRELOAD", FindLibrary()),
            ("FAKETIME_TIMESTAMP_FILE", offset),
            ("FAKETIME_DONT_FAKE_MONOTONIC", "1"),
            ("FAKETIME_CACHE_DURATION", "1"),
            // The library reads the environment in all threads, so the game may not change it for its cursors.
            ("XCURSOR_THEME", "game"),
        ];
        File.WriteAllText(offset, "+0d\n");
        var held = place.Sound;
        using (var game = place.Start(clock))
        {
            game.Reaches("MainScreen");
            File.WriteAllText(offset, $"{days:+0;-0}d\n");
            Thread.Sleep(3000);
            foreach (var deed in Deed.all)
                game.Succeed(deed.Name);
            held = game.Held!;
            game.Close();
        }
        StartAgain();
        File.WriteAllText(offset, "+0d\n");
        StartAgain();
        return "three deeds and two more starts";

        void StartAgain()
        {
            using var game = place.Start(clock);
            if (!game.Reaches("MainScreen"))
                throw new FaultException($"it didn't start again: {string.Join(' ', game.Read)}");
            // Days bring something, and boards end with what was taken from them.
            var lost = held.LossesTo(game.AskHoldings());
            if (lost.Count > 0)
                throw new FaultException($"the player has lost something: {string.Join(", ", lost.Take(4))}");
            held = game.Held!;
            game.Close();
        }
    }

    static string FindLibrary()
    {
        const string name = "libfaketimeMT.so.1";
        var folders = Directory.Exists("/usr/lib") ? Directory.EnumerateDirectories("/usr/lib").Prepend("/usr/lib") : [];
        return folders.Select(static folder => Path.Combine(folder, "faketime", name)).FirstOrDefault(File.Exists)
            ?? throw new FaultException($"not tried, since {name} is missing; the package libfaketime has it");
    }
}
