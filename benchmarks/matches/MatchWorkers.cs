using Hollin.Benchmarks;

namespace Orrery.Benchmarks.Matches;

/// <summary>Plays matches side by side.</summary>
static class MatchWorkers
{
    /// <inheritdoc cref="SideBySide.Play"/>
    public static MatchReport[] Play(IReadOnlyList<MatchOptions> matches, Action<MatchReport>? onPlayed = null) =>
        SideBySide.Play(
            "matches",
            [.. matches.Select(static match => match.ToArguments())],
            matches[0].processes,
            static (arguments, fault) => new MatchReport { seed = MatchOptions.Read(arguments).seed, faults = { fault } },
            onPlayed
        );

    /// <inheritdoc cref="SideBySide.Serve"/>
    public static void Serve(Func<MatchOptions, MatchReport> play) => SideBySide.Serve((string[] arguments) => play(MatchOptions.Read(arguments)));
}
