using Backend.Accounts;
using Backend.Hosting;
using Backend.Operators;
using Backend.Rules;
using Cindermoor.Interop.Identity;
using Grpc.Core;
using Grpc.Core.Interceptors;

namespace Backend.Services;

/// <summary>Every call passes here: planned faults strike, and the session token becomes a player.</summary>
internal sealed class CallGate(Players players, FaultPlan faults, LocalBackendOptions options, ILogger<CallGate> log) : Interceptor
{
    // Asked for before anyone has logged in.
    const string OpenService = "/com.orrery.interop.GameConfigService/";

    static readonly string[] OperatorServices = ["/com.orrery.interop.AdminService/", "/backend.OperatorService/"];

    /// <summary>Changes wait for the disk, each on a thread. Whoever only passes something on finds others.</summary>
    const int CallsAtOnce = 64;

    const string Ping = "/com.orrery.interop.SystemService/Ping";

    readonly SemaphoreSlim places = new(CallsAtOnce);

    static readonly TimeSpan LastWords = TimeSpan.FromSeconds(1);
    static readonly object PlayerKey = typeof(Player);

    public static Player PlayerOf(ServerCallContext context) => (Player)context.UserState[PlayerKey];

    public override Task<TResponse> UnaryServerHandler<TRequest, TResponse>(
        TRequest request,
        ServerCallContext context,
        UnaryServerMethod<TRequest, TResponse> continuation
    ) => PassAsync(context, () => context.Method == Ping ? continuation(request, context) : InTurnAsync(() => continuation(request, context), context));

    public override Task ServerStreamingServerHandler<TRequest, TResponse>(
        TRequest request,
        IServerStreamWriter<TResponse> answers,
        ServerCallContext context,
        ServerStreamingServerMethod<TRequest, TResponse> continuation
    ) => PassAsync(context, () => StreamAsync(context, () => continuation(request, answers, context)));

    public override Task DuplexStreamingServerHandler<TRequest, TResponse>(
        IAsyncStreamReader<TRequest> requests,
        IServerStreamWriter<TResponse> answers,
        ServerCallContext context,
        DuplexStreamingServerMethod<TRequest, TResponse> continuation
    ) => PassAsync(context, () => StreamAsync(context, () => continuation(requests, answers, context)));

    async Task<T> PassAsync<T>(ServerCallContext context, Func<Task<T>> call)
    {
        var fault = faults.Next(context.Method[(context.Method.LastIndexOf('/') + 1)..]);
        if (fault is not null)
        {
            await Task.Delay(fault.Delay, context.CancellationToken);
            await fault.Until.WaitAsync(context.CancellationToken);
            if (fault.Status is { } status)
                throw new RpcException(new Status(status, "This call was told to fail."));
            if (fault.Drop)
                throw Cut(context);
        }

        Authenticate(context);
        if (options.HasStrangers && context.UserState.ContainsKey(PlayerKey))
            await KeepPaceAsync(PlayerOf(context), context);
        T answer;
        try
        {
            answer = await call();
        }
        catch (Exception trouble) when (StorageTrouble.Explain(trouble, options.DataFolder) is { } sentence)
        {
            log.LogWarning("{Sentence} ({Cause})", sentence, trouble.Message);
            options.TroubleFound(sentence);
            throw new RpcException(new Status(StatusCode.DataLoss, "The server can't save anything now."));
        }
        if (fault is not null)
            await fault.AnswerUntil.WaitAsync(context.CancellationToken);
        return fault is { LoseAnswer: true } ? throw Cut(context) : answer;
    }

    async Task<T> InTurnAsync<T>(Func<Task<T>> call, ServerCallContext context)
    {
        await places.WaitAsync(context.CancellationToken);
        try
        {
            return await call();
        }
        finally
        {
            places.Release();
        }
    }

    static async Task KeepPaceAsync(Player player, ServerCallContext context)
    {
        if (player.Pace.Take(TimeProvider.System) is not { } pause)
            throw Cut(context);
        if (pause > TimeSpan.Zero)
            await Task.Delay(pause, context.CancellationToken);
    }

    void Authenticate(ServerCallContext context)
    {
        if (context.Method.StartsWith(OpenService, StringComparison.Ordinal))
            return;
        string? token = context.RequestHeaders.GetValue("authorization");
        if (OperatorServices.Any(service => context.Method.StartsWith(service, StringComparison.Ordinal)))
        {
            if (!OperatorKey.Fits(token, options.DataFolder))
                throw new RpcException(new Status(StatusCode.PermissionDenied, "Only who runs the server may say this."));
            return;
        }
        if (string.IsNullOrEmpty(token) || players.FindBySession(token) is not { } player)
            throw new RpcException(
                new Status(
                    StatusCode.Unauthenticated,
                    !string.IsNullOrEmpty(token) && players.HasExpired(token) ? SessionRefusal.Expired : SessionRefusal.Unknown
                )
            );
        context.UserState[PlayerKey] = player;
        context.GetHttpContext().Features.Get<NeighbourLimit.Neighbour>()?.Know(player);
    }

    static RpcException Cut(ServerCallContext context)
    {
        context.GetHttpContext().Abort();
        return new RpcException(new Status(StatusCode.Unavailable, "The connection was cut."));
    }

    // A stream may say why it ends; one that goes on is cut off.
    async Task<bool> StreamAsync(ServerCallContext context, Func<Task> call)
    {
        var player = PlayerOf(context);
        var sessionEnd = player.SessionEnd;
        if (!player.Pace.TryOpenStream())
            throw Refusal.TooMany("The player has too many open calls.");

        using var patience = new CancellationTokenSource();
        using var cut = patience.Token.Register(() => context.GetHttpContext().Abort());
        using var ending = sessionEnd.Register(() => patience.CancelAfter(LastWords));
        try
        {
            // It may have ended between the look at its token and here.
            Authenticate(context);
            await call();
        }
        catch (InvalidOperationException e) when (e.Source == "Grpc.AspNetCore.Server" && context.CancellationToken.IsCancellationRequested)
        {
            // The caller has left between two words, and the next one was refused.
            throw new OperationCanceledException(e.Message, e);
        }
        finally
        {
            player.Pace.CloseStream();
        }
        return true;
    }
}
