using Backend.Accounts;
using Backend.Rules;
using Cindermoor.Interop;
using Microsoft.Data.Sqlite;

namespace Backend.Matches;

// The end: the players' machines tell how it went, and when they agree it counts for all of them at once.
internal sealed partial class Match
{
    /// <summary>How long the others are waited for after the first report.</summary>
    static readonly TimeSpan ReportPatience = TimeSpan.FromSeconds(15);

    /// <summary>When the server closes: for its own player to leave, for the others' reports of that, and for the verdict to reach them.</summary>
    static readonly TimeSpan TimeToLeave = TimeSpan.FromSeconds(1),
        TimeToReport = TimeSpan.FromSeconds(6),
        TimeToHear = TimeSpan.FromSeconds(1);

    ITimer? lastChance;
    bool isJudged;

    /// <summary>
    /// The server closes. Whose opponent has left still gets the victory; a match that both still play counts for nobody, and they
    /// hear so at once.
    /// </summary>
    /// <param name="patience">Measures how long that may take.</param>
    public async Task CloseAsync(TimeProvider patience)
    {
        // Whoever fights against a bot goes on without a server.
        if (info.MatchWithBot)
            return;
        if (
            await BecomesTrueAsync(
                () => isJudged || Players.Any(seat => seat.IsGone || seat.Connection is null || seat.Report is not null),
                TimeToLeave,
                patience
            )
        )
        {
            // Nobody comes back to a server that ends.
            lock (gate)
                foreach (var seat in Players.Where(seat => seat is { Connection: null, IsGone: false, Report: null }))
                    GiveUp(seat);
            await BecomesTrueAsync(() => isJudged || !IsAnybodyThere, TimeToReport, patience);
        }
        lock (gate)
        {
            Judge();
            foreach (var seat in seats)
                if (seat.Connection is { } connection)
                    EndRequests(connection);
        }
        await BecomesTrueAsync(() => !IsAnybodyThere, TimeToHear, patience);
    }

    bool IsAnybodyThere => seats.Any(seat => seat.Connection is not null);

    async Task<bool> BecomesTrueAsync(Func<bool> condition, TimeSpan longest, TimeProvider patience)
    {
        for (long start = patience.GetTimestamp(); ; await Task.Delay(10))
        {
            lock (gate)
                if (condition())
                    return true;
            if (patience.GetElapsedTime(start) > longest)
                return false;
        }
    }

    void Finish(Seat seat, Connection connection, BattleFinishMatchRequest report)
    {
        if (!IsPossible(report))
            throw Refusal.BadRequest("No match ends like that.");
        seat.Report ??= report;
        connection.HasSaidAll = isJudged;
        connection.Changed.Release();
        lastChance ??= JudgeLater();
        JudgeWhenAllHaveReported();
    }

    ITimer JudgeLater() =>
        clock.CreateTimer(
            _ =>
            {
                lock (gate)
                    Judge();
            },
            null,
            ReportPatience,
            Timeout.InfiniteTimeSpan
        );

    /// <summary>All draw, or one has won.</summary>
    bool IsPossible(BattleFinishMatchRequest report)
    {
        var results = Players.Select(seat => ResultOf(seat, report)).ToList();
        int wins = results.Count(result => result == FinishMatchResult.Win),
            draws = results.Count(result => result == FinishMatchResult.Draw);
        return !results.Contains(FinishMatchResult.Undefined) && (draws == results.Count || (draws == 0 && wins == (results.Count > 1 ? 1 : wins)));
    }

    static FinishMatchResult ResultOf(Seat seat, BattleFinishMatchRequest report) =>
        report.Players.FirstOrDefault(player => player.Id == seat.Player.Id)?.Result ?? FinishMatchResult.Undefined;

    void JudgeWhenAllHaveReported()
    {
        if (Players.Any(seat => seat.Report is not null) && Players.All(seat => seat.Report is not null || seat.IsGone))
            Judge();
    }

    void Judge()
    {
        if (isJudged)
            return;
        lastChance?.Dispose();
        var reports = Players.Where(seat => seat.Report is not null).ToList();
        bool isAgreed = Players.All(seat => reports.Select(reporter => ResultOf(seat, reporter.Report!)).Distinct().Count() == 1);
        List<BattleFinishMatchResponse> verdicts;
        try
        {
            verdicts = isAgreed ? Apply(reports[0].Report!) : [.. Players.Select(_ => new BattleFinishMatchResponse())];
        }
        catch (Exception fault) when (fault is SqliteException or IOException)
        {
            log.LogError(fault, "The result of match {Match} could not be stored. It is tried again.", info.MatchId);
            lastChance = JudgeLater();
            return;
        }
        isJudged = true;
        var results = verdicts.SelectMany(verdict => verdict.Results).ToList();
        if (!isAgreed && reports.Count > 0)
            results.AddRange(Players.Select(seat => new BattleFinishMatchResponse.Types.PlayerResult { Id = seat.Player.Id }));

        foreach (var seat in seats)
        {
            seat.Verdict = seat.Plays ? verdicts[Array.IndexOf([.. Players], seat)] : new BattleFinishMatchResponse { IsValid = isAgreed };
            seat.Verdict.Results.Clear();
            seat.Verdict.Results.Add(results);
            Tell(seat, seat.Verdict);
            if (seat is { Connection: { } connection, Report: not null })
                connection.HasSaidAll = true;
        }
    }

    List<BattleFinishMatchResponse> Apply(BattleFinishMatchRequest report) =>
        Player.ChangeAll(
            [.. Players.Select(seat => seat.Player)],
            states =>
                Players
                    .Select(
                        (seat, i) =>
                            MatchResults.Apply(states[i], info.GameMode, ResultOf(seat, report), StatisticsOf(seat), seat.ElixirId, config.Current, config.Now)
                    )
                    .ToList()
        );

    /// <summary>By his own machine, or by another one when he is gone.</summary>
    PlayerBattleStatistics StatisticsOf(Seat seat) =>
        Players
            .OrderBy(reporter => reporter != seat)
            .Where(reporter => reporter.Report is not null)
            .Select(reporter => reporter.Statistics?.Statistics.FirstOrDefault(player => player.PlayerId == seat.Player.Id))
            .FirstOrDefault(found => found is not null)
        ?? new PlayerBattleStatistics();
}
