using Backend.Referees;

namespace Orrery.Benchmarks.Online;

/// <summary>This program as a server's referee, and what it has answered.</summary>
sealed class WatchedReferee : IReferee
{
    readonly RefereeProgram program = new(Environment.ProcessPath!, ["referee"]);

    public List<RefereeAnswer> answers { get; } = [];
    public int Places => program.Places;

    public async Task<RefereeAnswer> PlayAsync(RefereeTask match, CancellationToken cancellation)
    {
        var answer = await program.PlayAsync(match, cancellation);
        lock (answers)
            answers.Add(answer);
        return answer;
    }

    public ValueTask DisposeAsync() => program.DisposeAsync();
}
