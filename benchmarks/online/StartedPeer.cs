using System.Diagnostics;
using System.Text.Json;

namespace Orrery.Benchmarks.Online;

using Console = System.Console;

/// <summary>A player's game in a process of its own, behind a line of its own.</summary>
sealed class StartedPeer
{
    const string reportMark = "report ",
        roomMark = "room ";

    readonly TaskCompletionSource ready = new(),
        go = new(),
        playing = new(),
        falling = new();
    readonly TaskCompletionSource<string> made = new();
    readonly OnlineOptions options;
    readonly Process process;

    /// <param name="options">Those of the process.</param>
    public StartedPeer(OnlineOptions options, int port)
    {
        this.options = options;
        line = new SlowLine(options, port);
        process = Process.Start(
            new ProcessStartInfo(Environment.ProcessPath!, ["online", "--server", line.address.AbsoluteUri, .. options.ForPeer()])
            {
                RedirectStandardInput = true,
                RedirectStandardOutput = true,
            }
        )!;
        report = Task.Run(Listen);
    }

    public SlowLine line { get; }

    /// <summary>He stands on the main screen.</summary>
    public Task isReady => ready.Task;

    /// <summary>The code of the room that he has made.</summary>
    public Task<string> room => made.Task;

    /// <summary>The match has begun.</summary>
    public Task plays => playing.Task;

    /// <summary>The other one's hall won't stand much longer.</summary>
    public Task fells => falling.Task;

    /// <summary>What the player has to say at its end; null when he doesn't come to that.</summary>
    public Task<OnlineReport?> report { get; }

    public static void Tell(OnlineReport report) => Console.WriteLine(reportMark + JsonSerializer.Serialize(report));

    public static void TellRoom(string code) => Console.WriteLine(roomMark + code);

    /// <summary>He shall look for an opponent.</summary>
    public void Go() => go.TrySetResult();

    /// <summary>Without a word.</summary>
    public void Kill() => process.Kill();

    /// <summary>Stands still, or goes on.</summary>
    public void Freeze(bool isFrozen)
    {
        using var kill = Process.Start("kill", [isFrozen ? "-STOP" : "-CONT", $"{process.Id}"]);
        kill.WaitForExit();
    }

    async Task<OnlineReport?> Listen()
    {
        using var end = line;
        using var ended = process;
        OnlineReport? told = null;
        while (await process.StandardOutput.ReadLineAsync() is { } said)
        {
            if (said == "ready")
            {
                ready.TrySetResult();
                await go.Task;
                await process.StandardInput.WriteLineAsync("go");
                await process.StandardInput.FlushAsync();
            }
            else if (said == "playing")
            {
                playing.TrySetResult();
            }
            else if (said == "falling")
            {
                falling.TrySetResult();
            }
            else if (said.StartsWith(roomMark, StringComparison.Ordinal))
            {
                made.TrySetResult(said[roomMark.Length..]);
            }
            else if (said.StartsWith(reportMark, StringComparison.Ordinal))
            {
                told = JsonSerializer.Deserialize<OnlineReport>(said[reportMark.Length..]);
            }
        }
        ready.TrySetResult();
        playing.TrySetResult();
        falling.TrySetResult();
        made.TrySetResult("none");
        return told;
    }
}
