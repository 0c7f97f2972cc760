using System.Diagnostics;
using System.Net;
using Backend.Accounts;
using Backend.Configuration;
using Backend.Hosting;
using Backend.Identity;
using Backend.Matches;
using Backend.Operators;
using Backend.Referees;
using Backend.Services;
using Backend.Transport;
using Cindermoor.Interop;
using Cindermoor.Interop.Identity;
using Microsoft.AspNetCore.Connections;
using Microsoft.AspNetCore.Server.Kestrel.Core;
using Microsoft.AspNetCore.Server.Kestrel.Transport.Sockets;

namespace Backend;

/// <summary>
/// A backend of one process: entry point, accounts and game services under one address. The game starts it for itself
/// when it is given no other; several clients can share one.
/// </summary>
public sealed class LocalBackend : IAsyncDisposable
{
    const int MostRequestBytes = 1024 * 1024,
        MostBytesOfStrangers = 64 * 1024,
        MostBattleBytesOfStrangers = 256 * 1024,
        MostUnreadBytes = 128 * 1024;

    const int MostConnections = 3000,
        MostCallsOfConnection = 64;

    static readonly TimeSpan LongestSilence = TimeSpan.FromSeconds(20);

    /// <summary>Changes wait for the disk on the pool's threads. Battles' packets must find another one at once.</summary>
    const int ThreadsAtOnce = 128;

    readonly WebApplication? server;
    readonly DataFolder? data;
    readonly IReferee? referee;

    /// <summary>The entry point, and the address of every service.</summary>
    public Uri Address { get; }

    /// <summary>False when another program serves these players already. Its backend is shared then.</summary>
    public bool IsOwn => server is not null;

    internal IServiceProvider? Services => server?.Services;

    internal RunningMatches? Matches { get; }

    LocalBackend(WebApplication? server, DataFolder? data, Uri address)
    {
        this.server = server;
        this.data = data;
        Matches = server?.Services.GetRequiredService<RunningMatches>();
        referee = server?.Services.GetRequiredService<LocalBackendOptions>().Referee;
        Address = address;
    }

    /// <summary>All work is done on other threads: the game's main thread neither stands still nor has to lend a hand.</summary>
    /// <exception cref="ContentException">The authored configuration is at fault.</exception>
    /// <exception cref="IOException">The port is taken, or the players' file can't be used.</exception>
    public static Task<LocalBackend> StartAsync(LocalBackendOptions options, CancellationToken cancellation = default) =>
        Task.Run(
            async () =>
            {
                try
                {
                    return await StartOnFreePortAsync(options, cancellation);
                }
                catch (Exception fault) when (StorageTrouble.Explain(fault, options.DataFolder) is { } sentence)
                {
                    throw new IOException(sentence, fault);
                }
            },
            cancellation
        );

    static async Task<LocalBackend> StartOnFreePortAsync(LocalBackendOptions options, CancellationToken cancellation)
    {
        try
        {
            return await StartAsync(options, _ => { }, cancellation);
        }
        catch (IOException fault) when (options.Port == 0 && fault.InnerException is AddressInUseException)
        {
            // Somebody has taken the last start's port just now. Any other one will do.
            return await StartAsync(options, _ => { }, cancellation);
        }
    }

    /// <param name="mapMore">Adds services that the backend itself doesn't have.</param>
    internal static async Task<LocalBackend> StartAsync(LocalBackendOptions options, Action<IEndpointRouteBuilder> mapMore, CancellationToken cancellation)
    {
        long start = Stopwatch.GetTimestamp();
        ThreadPool.GetMinThreads(out int workers, out int ports);
        ThreadPool.SetMinThreads(Math.Max(workers, ThreadsAtOnce), ports);
        var (data, owner) = await DataFolder.ClaimAsync(options.DataFolder, cancellation);
        if (data is null)
            return new LocalBackend(null, null, owner!);

        var content = Task.Run(() => ContentFolder.Load(options.ContentFolder, options.DataFolder, options.NewPlayer), cancellation);
        var builder = WebApplication.CreateEmptyBuilder(new WebApplicationOptions());
        builder.Logging.AddProvider(new CallbackLogger.Provider(options.Log));
        ListenOptions? endpoint = null;
        var certificate = IPAddress.IsLoopback(options.Host) ? null : ServerCertificate.LoadOrCreate(options.DataFolder);
        builder
            .WebHost.UseKestrelCore()
            .UseKestrelHttpsConfiguration()
            .ConfigureKestrel(kestrel =>
            {
                kestrel.AddServerHeader = false;
                Limit(kestrel.Limits, options);
                int port = options.Port == 0 ? data.FindLastPort(options.Host) : options.Port;
                endpoint = certificate is null ? kestrel.ListenForBoth(options.Host, port) : kestrel.ListenEncrypted(options.Host, port, certificate);
            });
        AddServices(builder.Services, options, content);

        var server = builder.Build();
        try
        {
            server.Use(RefuseWebPages);
            server.UseWebSockets();
            server.UseMiddleware<WebSocketCalls>();
            server.Use(server.Services.GetRequiredService<Pictures>().Answer);
            server.UseMiddleware<KnownAddresses>();
            server.UseRouting();
            MapServices(server);
            mapMore(server);

            // Takes its time too, and doesn't need the content.
            var accounts = server.Services.GetRequiredService<AccountStore>();
            if (certificate is not null && !accounts.ExpectGuestsOf(GuestAccount.NameOf(ServerCertificate.AddressOf(null, options.Host, 0, certificate))))
                options.Log(
                    LogLevel.Warning,
                    "This server has a new certificate. Its players' games know it by the former one, and begin anew on this one."
                        + $" If you still have the former certificate.pfx, end the server, put it into {options.DataFolder} and start again."
                );
            await content;
            server.Services.GetRequiredService<IdentityEndpoints>().Map(server);
            await server.StartAsync(cancellation);
            server.Services.GetRequiredService<RefereeQueue>().Prepare();
        }
        catch
        {
            // It may have failed as well, and the first reason is enough.
            _ = content.ContinueWith(static other => _ = other.Exception, CancellationToken.None, TaskContinuationOptions.OnlyOnFaulted, TaskScheduler.Default);
            await server.DisposeAsync();
            data.Dispose();
            throw;
        }

        int served = endpoint!.IPEndPoint!.Port;
        server.Services.GetRequiredService<Introductions>().WantedPort = served;
        var address = certificate is null
            ? new Uri($"http://{new IPEndPoint(options.Host, served)}/")
            : ServerCertificate.AddressOf(options.PublicHost, options.Host, served, certificate);
        // Without a certificate, only its port tells it from others on this machine.
        if (certificate is null)
            server.Services.GetRequiredService<AccountStore>().ExpectGuestsOf(GuestAccount.NameOf(address));
        data.Announce(address);
        _ = Task.Run(server.Services.GetRequiredService<MatchVerdicts>().JudgeLeftAsync, CancellationToken.None);
        options.Log(LogLevel.Information, $"The backend serves {address} after {Stopwatch.GetElapsedTime(start).TotalMilliseconds:0} ms.");
        return new LocalBackend(server, data, address);
    }

    /// <summary>Sends a push event to every player who is connected. Only the own backend can.</summary>
    public void Push(SystemEvent news) => server!.Services.GetRequiredService<PushStreams>().Send(news);

    /// <summary>Ends the matches and the open calls. What the players have is safe at any time, also without this.</summary>
    public ValueTask DisposeAsync() =>
        server is null
            ? default
            : new(
                Task.Run(async () =>
                {
                    await Matches!.CloseAsync(TimeProvider.System);
                    if (referee is not null)
                        await referee.DisposeAsync();
                    using (var patience = new CancellationTokenSource(TimeSpan.FromSeconds(1)))
                        await server.StopAsync(patience.Token);
                    await server.DisposeAsync();
                    data!.Dispose();
                })
            );

    /// <summary>Ctrl+C is the program's: matches end before the host stops their calls.</summary>
    sealed class OwnLifetime : IHostLifetime
    {
        public Task WaitForStartAsync(CancellationToken cancellation) => Task.CompletedTask;

        public Task StopAsync(CancellationToken cancellation) => Task.CompletedTask;
    }

    static void Limit(KestrelServerLimits limits, LocalBackendOptions options)
    {
        // No less than may lie unread: else a call whose message is too large is told of a fault, not of its size.
        limits.MaxRequestBodySize = options.HasStrangers ? MostUnreadBytes : MostRequestBytes;
        limits.MaxRequestBufferSize = MostUnreadBytes;
        (limits.MaxConcurrentConnections, limits.MaxConcurrentUpgradedConnections) = (MostConnections, MostConnections);
        limits.Http2.MaxStreamsPerConnection = MostCallsOfConnection;
        (limits.Http2.InitialConnectionWindowSize, limits.Http2.InitialStreamWindowSize) = (MostUnreadBytes, MostUnreadBytes);
        (limits.Http2.KeepAlivePingDelay, limits.Http2.KeepAlivePingTimeout) = (LongestSilence, LongestSilence);
    }

    // A page in the player's browser could reach this machine's servers; browsers tell whose page asks.
    static Task RefuseWebPages(HttpContext http, RequestDelegate next)
    {
        if (http.Request.Headers.Origin.Count == 0)
            return next(http);
        http.Response.StatusCode = StatusCodes.Status403Forbidden;
        return Task.CompletedTask;
    }

    static void AddServices(IServiceCollection services, LocalBackendOptions options, Task<Content> content)
    {
        services.AddSingleton<IConnectionListenerFactory, SharedPort.UnboundListenerFactory>();
        services.Configure<SocketTransportOptions>(static sockets => sockets.CreateBoundListenSocket = SmallPackets.Listen);
        services.AddSingleton(options.Faults);
        services.AddSingleton(options.Clock);
        services.AddSingleton(_ => content.Result);
        services.AddSingleton(_ => new AccountStore(options.DataFolder, options.KeepsCopy));
        services.AddSingleton<CurrentConfig>();
        services.AddSingleton<NewcomerLimit>();
        services.AddSingleton<Players>();
        services.AddSingleton<Attendance>();
        services.AddSingleton<PushStreams>();
        services.AddSingleton<Maintenance>();
        services.AddSingleton<IdentityEndpoints>();
        services.AddSingleton<Pictures>();
        services.AddSingleton<CallGate>();
        services.AddSingleton<QuestCalls>();
        services.AddSingleton<Lobbies>();
        services.AddSingleton<Introductions>();
        services.AddSingleton(options);
        services.AddSingleton<IHostLifetime, OwnLifetime>();
        services.AddSingleton<RefereeQueue>();
        services.AddSingleton<MatchArchive>();
        services.AddSingleton<Complaints>();
        services.AddSingleton<MatchVerdicts>();
        services.AddSingleton<MatchMemory>();
        services.AddSingleton<MatchOffice>();
        services.AddSingleton<RunningMatches>();
        services.AddSingleton<MatchQueue>();
        services.AddRoutingCore();
        services
            .AddGrpc(grpc =>
            {
                grpc.Interceptors.Add<CallGate>();
                grpc.MaxReceiveMessageSize = options.HasStrangers ? MostBytesOfStrangers : MostRequestBytes;
            })
            .AddServiceOptions<BattleCalls>(battle => battle.MaxReceiveMessageSize = options.HasStrangers ? MostBattleBytesOfStrangers : MostRequestBytes);
    }

    static void MapServices(WebApplication server)
    {
        server.MapGrpcService<AdminCalls>();
        server.MapGrpcService<AnnouncementCalls>();
        server.MapGrpcService<BattleCalls>();
        server.MapGrpcService<BulkDataCalls>();
        server.MapGrpcService<CastleCalls>();
        server.MapGrpcService<ExpeditionCalls>();
        server.MapGrpcService<GameConfigCalls>();
        server.MapGrpcService<InventoryCalls>();
        server.MapGrpcService<LeaderboardCalls>();
        server.MapGrpcService<MatchmakingCalls>();
        server.MapGrpcService<OperatorCalls>();
        server.MapGrpcService<ProfileCalls>();
        server.MapGrpcService<QuestCalls>();
        server.MapGrpcService<RankUpCalls>();
        server.MapGrpcService<ShopCalls>();
        server.MapGrpcService<SystemCalls>();
        server.MapGrpcService<TokenCalls>();
    }
}
