using Backend.Matches;
using Backend.Rules;
using Cindermoor.Interop;
using Google.Protobuf.WellKnownTypes;
using Grpc.Core;

namespace Backend.Services;

internal sealed class BattleCalls(RunningMatches matches, MatchArchive archive, Complaints complaints, IHostApplicationLifetime server)
    : BattleService.BattleServiceBase
{
    /// <summary>A person's line to his match. It may break and be laid again.</summary>
    public override async Task Echo(IAsyncStreamReader<Any> requests, IServerStreamWriter<Any> answers, ServerCallContext context)
    {
        var player = CallGate.PlayerOf(context);
        if (context.RequestHeaders.GetValue("playerId") is { } named && named != $"{player.Id}")
            throw new RpcException(new Status(StatusCode.PermissionDenied, "That is somebody else."));
        _ = long.TryParse(context.RequestHeaders.GetValue("matchId"), out long id);
        _ = int.TryParse(context.RequestHeaders.GetValue("received"), out int received);
        if (matches.Find(id, player) is not var (match, seat))
        {
            await answers.WriteAsync(Any.Pack(FindVerdict(id, player.Id)));
            return;
        }

        using var end = CancellationTokenSource.CreateLinkedTokenSource(context.CancellationToken, server.ApplicationStopping);
        var connection = match.Join(seat, received);
        if (context.RequestHeaders.GetValue("resigned") != null)
            match.Resign(seat);
        // Whoever doesn't read what he is told holds up a write that only the end of the line ends.
        using var cut = connection.Cut.Register(() =>
        {
            end.Cancel();
            context.GetHttpContext().Abort();
        });
        var listening = ListenAsync(match, seat, connection, requests, end);
        try
        {
            await match.SendAsync(seat, connection, answers, end.Token);
        }
        catch (OperationCanceledException) when (end.IsCancellationRequested)
        {
            // Whoever broke the line knows.
        }
        finally
        {
            await end.CancelAsync();
            await LeaveAsync(match, seat, connection, listening);
        }
    }

    /// <summary>Of a match that this server has ended before its last start.</summary>
    BattleFinishMatchResponse FindVerdict(long match, long player)
    {
        if (archive.Find(match) is not { } record || record.Players.All(word => word.Player != player))
            throw Refusal.NotFound("There is no such match.");
        var verdict = record.Verdict ?? throw new RpcException(new Status(StatusCode.Unavailable, "The match is still being judged."));
        // The rest of it is another player's.
        return new BattleFinishMatchResponse
        {
            IsValid = verdict.IsValid,
            VoidReason = verdict.VoidReason,
            Results = { verdict.Results },
        };
    }

    public override Task<Empty> Complain(ComplaintRequest request, ServerCallContext context)
    {
        var player = CallGate.PlayerOf(context);
        if (matches.Find(request.MatchId, player) is not ({ } match, { Plays: true }))
            throw Refusal.NotFound("The player wasn't in such a match.");
        complaints.Add(match.Info, player.Id, request.Reasons);
        return Task.FromResult(new Empty());
    }

    static async Task LeaveAsync(Match match, Seat seat, Connection connection, Task<bool> listening)
    {
        bool isWanted = false;
        try
        {
            isWanted = await listening;
        }
        finally
        {
            match.Leave(seat, connection, isWanted);
        }
    }

    /// <returns>Whether the client has ended it.</returns>
    static async Task<bool> ListenAsync(Match match, Seat seat, Connection connection, IAsyncStreamReader<Any> requests, CancellationTokenSource end)
    {
        try
        {
            while (await requests.MoveNext(end.Token))
                match.Receive(seat, connection, requests.Current);
            match.EndRequests(connection);
            return true;
        }
        catch (Exception fault) when (fault is OperationCanceledException or IOException or InvalidOperationException)
        {
            return false;
        }
        finally
        {
            // A refused message ends the call with its reason; else the last words are still sent.
            if (!connection.HasSaidAll)
                await end.CancelAsync();
        }
    }
}
