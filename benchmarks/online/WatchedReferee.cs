using System.Diagnostics;
using Backend.Referees;

namespace Orrery.Benchmarks.Online;

/// <summary>This program as a server's referee, and what it has answered.</summary>
sealed class WatchedReferee : IReferee
{
    readonly RefereeProgram program = new(Environment.ProcessPath!, ["referee"]);

    public List<RefereeAnswer> answers { get; } = [];
    public int Places => program.Places;

    /// <summary>What answers would have come earlier on a machine with nothing else to do.</summary>
    public double secondsOfOthers { get; private set; }

    public async Task<RefereeAnswer> PlayAsync(RefereeTask match, CancellationToken cancellation)
    {
        long start = Stopwatch.GetTimestamp();
        var answer = await program.PlayAsync(match, cancellation);
        lock (answers)
        {
            answers.Add(answer);
            secondsOfOthers += Math.Max(0, Stopwatch.GetElapsedTime(start).TotalSeconds - answer.Seconds);
        }
        return answer;
    }

    public Task<string> FindVersionAsync() => program.FindVersionAsync();

    public ValueTask DisposeAsync() => program.DisposeAsync();
}
