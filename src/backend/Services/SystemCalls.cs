using Backend.Accounts;
using Backend.Configuration;
using Backend.Operators;
using Backend.Rules;
using Cindermoor.Interop;
using Google.Protobuf.WellKnownTypes;
using Grpc.Core;

namespace Backend.Services;

internal sealed class SystemCalls(
    PushStreams streams,
    Attendance attendance,
    CurrentConfig config,
    Maintenance maintenance,
    TimeProvider clock,
    IHostApplicationLifetime server,
    ILogger<SystemCalls> log
) : SystemService.SystemServiceBase
{
    // Clients take the connection for lost after 10 seconds without a sign of life.
    static readonly TimeSpan PongInterval = TimeSpan.FromSeconds(3);

    const int LongestWord = 64;

    public override Task<Pong> Ping(Empty request, ServerCallContext context) => Task.FromResult(Pong());

    public override async Task Subscribe(Empty request, IServerStreamWriter<SystemEvent> answers, ServerCallContext context)
    {
        using var end = CancellationTokenSource.CreateLinkedTokenSource(context.CancellationToken, server.ApplicationStopping);
        var player = CallGate.PlayerOf(context);
        var stream = streams.Open(player.Id);
        attendance.Enter(player);
        if (maintenance.Announced is { } rest)
            stream.Writer.TryWrite(new SystemEvent { MaintenanceChange = rest });
        var told = Holdings.Lords(player.State, config.Now);
        try
        {
            using var pulse = clock.CreateTimer(_ => Pulse(), null, TimeSpan.Zero, PongInterval);
            await foreach (var news in stream.Reader.ReadAllAsync(end.Token))
                await answers.WriteAsync(news, end.Token);
        }
        catch (OperationCanceledException) when (server.ApplicationStopping.IsCancellationRequested)
        {
            throw new RpcException(new Status(StatusCode.Unavailable, "The server stops."));
        }
        finally
        {
            attendance.Leave(player);
            streams.Close(stream);
        }

        void Pulse()
        {
            stream.Writer.TryWrite(new SystemEvent { Pong = Pong() });
            var lords = Holdings.Lords(player.State, config.Now);
            foreach (var lord in lords.Lords.Where(lord => told.Lords.Any(before => before.Id == lord.Id && before.Streak != lord.Streak)))
                stream.Writer.TryWrite(new SystemEvent { LordUpdate = new LordUpdate { Lord = lord } });
            told = lords;
        }
    }

    /// <summary>No partner listens here. The operator reads what his campaign has brought.</summary>
    public override Task<P7PResponse> P7PQuestRequest(P7PRequest request, ServerCallContext context)
    {
        if (request.P7PUserId.Length is 0 or > LongestWord || request.Action.Length is 0 or > LongestWord)
            throw Refusal.BadRequest("A campaign has short words.");
        log.LogInformation(
            "Campaign: {Player}, there {Partner}, has done {Action}.",
            CallGate.PlayerOf(context),
            Uri.EscapeDataString(request.P7PUserId),
            Uri.EscapeDataString(request.Action)
        );
        return Task.FromResult(new P7PResponse { HttpStatusCode = StatusCodes.Status200OK });
    }

    public override Task<CmRateResponse> GetCmRate(CmRateRequest request, ServerCallContext context) =>
        Task.FromResult(
            new CmRateResponse
            {
                Id = config.Current.TokenRateId,
                UsdPrice = config.Current.Server.TokenUsdPrice,
                Updated = Timestamp.FromDateTime(config.Now),
            }
        );

    Pong Pong() => new() { Timestamp = Timestamp.FromDateTime(config.Now) };
}
