using System.Diagnostics;
using Client;

namespace Orrery.Benchmarks.Faults;

using Console = System.Console;

/// <summary>
/// Damages the files of a real game, one after the other, and kills it at random moments. Each start has to end on the main screen
/// with the player who was there before, or in a sentence that names the damaged file.
/// </summary>
static class FaultsCommand
{
    const int kills = 10;
    const double longestStart = 120;

    static readonly (string what, string file, Func<string, string?> damage)[] damages =
    [
        ("a unit is cut off", "content/units/skate.json", Cut),
        ("a unit's component is misspelt", "content/units/skate.json", static text => text.Replace("\"set\"", "\"sett\"")),
        ("a bullet is gone", "content/bullets/ink.json", static _ => null),
        ("a map is cut off", "content/maps/packages/match.json", Cut),
        ("a lesson is cut off", "content/tutorial/battle.json", Cut),
        ("the look is cut off", "content/look/look.json", Cut),
        ("texts are cut off", "content/texts/en/Default.start.json", Cut),
        ("the server's units are misspelt", "content/backend/units.json", static text => text.Replace("\"id\"", "\"di\"")),
        ("the server's shop is cut off", "content/backend/shop.json", Cut),
        ("settings are rubbish", "data/preferences.json", static _ => "]rubbish"),
        ("settings are empty", "data/preferences.json", static _ => ""),
        ("the key of the logins is gone", "data/vault-key", static _ => null),
        ("the key of the logins is rubbish", "data/vault-key", static _ => "rubbish"),
        ("the note about content is rubbish", "data/content-checked", static _ => "rubbish"),
        ("the server's copy of its content is rubbish", "data/backend/content.cache", static _ => "rubbish"),
        ("the server's port is rubbish", "data/backend/port", static _ => "rubbish"),
        ("the server's address is left over", "data/backend/address", static _ => "http://127.0.0.1:9/"),
        ("the players are rubbish", "data/backend/players.db", static _ => "rubbish"),
    ];

    /// <param name="words">Only the damages with one of these in their description or file; none means all.</param>
    public static int Run(string[] words)
    {
        using var place = new PassingFolder();
        string game = Path.Combine(place.path, "game"),
            data = Path.Combine(game, "data"),
            sound = Path.Combine(place.path, "sound");
        Copy(AppContext.BaseDirectory, game);
        string content = FindContent();
        Copy(content, Path.Combine(game, "content"));
        string player = Start(game, "--press", "Continue", "Play as guest");
        Console.WriteLine($"A new player: {player}");
        Copy(data, sound);
        int failed = 0;
        foreach (var (what, file, damage) in damages)
        {
            if (words.Length > 0 && !words.Any(word => what.Contains(word, StringComparison.Ordinal) || file.Contains(word, StringComparison.Ordinal)))
                continue;
            string path = Path.Combine(game, file);
            string? damaged = damage(File.Exists(path) ? File.ReadAllText(path) : "");
            if (damaged == null)
                File.Delete(path);
            else
                File.WriteAllText(path, damaged);
            // Without its key a login can't be read; the same machine finds its player again.
            string end = file == "data/vault-key" ? Start(game, "--press", "Play as guest") : Start(game);
            bool isGood = end == player || end.Contains(Path.GetFileNameWithoutExtension(file), StringComparison.Ordinal);
            failed += isGood ? 0 : 1;
            Console.WriteLine($"{(isGood ? "good" : "BAD ")}  {what}: {end}");
            Renew(sound, data);
            if (file.StartsWith("content/", StringComparison.Ordinal))
                File.Copy(Path.Combine(content, file["content/".Length..]), path, overwrite: true);
        }
        for (int i = 0; i < kills; i++)
            Start(game, TimeSpan.FromSeconds(Random.Shared.NextDouble() * 8));
        string last = Start(game);
        failed += last == player ? 0 : 1;
        Console.WriteLine($"{(last == player ? "good" : "BAD ")}  killed {kills} times: {last}");
        return failed == 0 ? 0 : 1;
    }

    static string Cut(string text) => text[..(text.Length / 2)];

    static string Start(string game, params string[] options) => Start(game, TimeSpan.FromSeconds(longestStart), options);

    /// <returns>The player on the main screen, or the sentence that he reads.</returns>
    static string Start(string game, TimeSpan patience, params string[] options)
    {
        var start = new ProcessStartInfo("dotnet")
        {
            RedirectStandardOutput = true,
            RedirectStandardError = true,
            WorkingDirectory = game,
        };
        foreach (
            string word in (string[])["exec", Path.Combine(game, "cindermoor.dll"), "--data", Path.Combine(game, "data"), .. options, "--until", "MainScreen"]
        )
            start.ArgumentList.Add(word);
        var end = new TaskCompletionSource<string>(TaskCreationOptions.RunContinuationsAsynchronously);
        string player = "";
        using var process = new Process { StartInfo = start };
        process.OutputDataReceived += (_, line) => Read(line.Data);
        process.ErrorDataReceived += (_, line) => Read(line.Data);
        process.Start();
        process.BeginOutputReadLine();
        process.BeginErrorReadLine();
        string outcome = end.Task.Wait(patience) ? end.Task.Result : "nothing";
        process.Kill();
        process.WaitForExit();
        return outcome;

        void Read(string? line)
        {
            if (line == null)
                return;
            if (line.Contains(" is here.", StringComparison.Ordinal))
                player = line.Split("] ")[^1].Split(" is here.")[0];
            else if (line.Contains("MainScreen is there.", StringComparison.Ordinal))
                end.TrySetResult(player);
            else if (line.Contains(" was damaged (", StringComparison.Ordinal))
                end.TrySetResult(line.Split("] ")[^1]);
            else if (line.Split("could not start: ") is [_, var sentence])
                end.TrySetResult(sentence);
        }
    }

    static string FindContent()
    {
        var at = new DirectoryInfo(AppContext.BaseDirectory);
        while (!Directory.Exists(Path.Combine(at.FullName, "content")))
            at = at.Parent ?? throw new DirectoryNotFoundException("There is no folder \"content\" above the benchmarks.");
        return Path.Combine(at.FullName, "content");
    }

    static void Renew(string from, string to)
    {
        Directory.Delete(to, recursive: true);
        Copy(from, to);
    }

    static void Copy(string from, string to)
    {
        Directory.CreateDirectory(to);
        foreach (string folder in Directory.EnumerateDirectories(from, "*", SearchOption.AllDirectories))
            Directory.CreateDirectory(Path.Combine(to, Path.GetRelativePath(from, folder)));
        foreach (string file in Directory.EnumerateFiles(from, "*", SearchOption.AllDirectories))
            File.Copy(file, Path.Combine(to, Path.GetRelativePath(from, file)), overwrite: true);
    }
}
