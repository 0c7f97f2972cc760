using System.Text.Json.Nodes;

namespace Orrery.Benchmarks.Faults;

/// <summary>A copy of the game with files of its own, for one trial at a time.</summary>
sealed class Place
{
    readonly string content;
    string? known;

    /// <param name="folder">New, and somebody else's to delete.</param>
    public Place(string folder)
    {
        Folder = folder;
        content = FindContent();
        Copy(AppContext.BaseDirectory, Game);
        RenewContent();
    }

    public string Folder { get; }

    public string Game => Path.Combine(Folder, "game");

    public string Data => Path.Combine(Folder, "data");

    /// <summary>What the player of <see cref="Renew"/> has.</summary>
    public Holdings Sound { get; private set; } = null!;

    public StartedGame Start(params (string Name, string Value)[] variables) => new(Game, Data, [], variables);

    /// <summary>A player who has already done something, in a game that was killed: its database still has its journal.</summary>
    public void Prepare(string folder)
    {
        using (var game = new StartedGame(Game, folder, []))
        {
            if (!game.Reaches("MainScreen"))
                throw new FaultException($"an undamaged game doesn't start: {string.Join(' ', game.Read)}");
            foreach (var deed in Deed.all)
                game.Succeed(deed.Name);
            Sound = game.Held!;
        }
        known = folder;
    }

    /// <summary>The player of another place, in the state in which he was there.</summary>
    public void Renew(Place prepared)
    {
        (known, Sound) = (prepared.known, prepared.Sound);
        if (Directory.Exists(Data))
            Directory.Delete(Data, recursive: true);
        Copy(known!, Data);
    }

    public void RenewContent()
    {
        string copy = Path.Combine(Game, "content");
        if (Directory.Exists(copy))
            Directory.Delete(copy, recursive: true);
        Copy(content, copy);
        // Somebody who can afford a lot.
        var player = JsonNode.Parse(File.ReadAllText(Path.Combine(copy, "backend", "sample-player.json")))!;
        foreach (var held in player["currencies"]!.AsArray().Concat(player["shards"]!.AsArray()))
            held!["amount"] = 10_000_000;
        File.WriteAllText(Path.Combine(copy, "backend", "new-player.json"), player.ToJsonString());
    }

    public static void Copy(string from, string to)
    {
        Directory.CreateDirectory(to);
        foreach (string folder in Directory.EnumerateDirectories(from, "*", SearchOption.AllDirectories))
            Directory.CreateDirectory(Path.Combine(to, Path.GetRelativePath(from, folder)));
        foreach (string file in Directory.EnumerateFiles(from, "*", SearchOption.AllDirectories))
            File.Copy(file, Path.Combine(to, Path.GetRelativePath(from, file)), overwrite: true);
    }

    static string FindContent()
    {
        var at = new DirectoryInfo(AppContext.BaseDirectory);
        while (!Directory.Exists(Path.Combine(at.FullName, "content")))
            at = at.Parent ?? throw new DirectoryNotFoundException("There is no folder \"content\" above the benchmarks.");
        return Path.Combine(at.FullName, "content");
    }
}
