using System.Net;
using System.Text.Json;
using System.Text.Json.Serialization.Metadata;
using Backend.Accounts;
using Backend.Configuration;
using Backend.Hosting;
using Backend.Matches;
using Backend.Operators;
using Cindermoor.Interop;
using Cindermoor.Interop.EntryPoint.V1;
using Cindermoor.Interop.Identity;
using Grpc.Core;

namespace Backend.Identity;

/// <summary>What a client asks by plain HTTP before it can make calls: where the services are, and who the player is.</summary>
internal sealed class IdentityEndpoints(
    Players players,
    CurrentConfig config,
    FaultPlan faults,
    Maintenance maintenance,
    RunningMatches matches,
    LocalBackendOptions options,
    TimeProvider clock,
    ILogger<IdentityEndpoints> log
)
{
    const int MostAccountLetters = 256;

    /// <summary>Logins wait for the disk, each on a thread. So many do at once, and so many more for their turn.</summary>
    const int LoginsAtOnce = 32,
        MostWaiting = 2000;

    readonly SemaphoreSlim places = new(LoginsAtOnce);
    int waiting;

    public void Map(IEndpointRouteBuilder routes)
    {
        routes.MapGet("/", http => AnswerAsync(http, "entry_point", GetEntryPoint));
        // Any version is served; the game's own is found by its whole address.
        foreach (string version in new[] { "v2", "{version}" })
        {
            Post(routes, $"/login/{version}/login_guest", RecordsJson.Default.LoginGuestRequestV2, LoginGuest);
            Post(routes, $"/login/{version}/login_service", RecordsJson.Default.LoginServiceRequestV2, LoginService);
            Post(routes, $"/session/{version}/start_session", RecordsJson.Default.StartSessionRequestV2, StartSession);
            Post(routes, $"/link/{version}/link_account", RecordsJson.Default.LinkAccountRequestV2, LinkAccount);
        }
    }

    Task<object?> GetEntryPoint(HttpContext http)
    {
        var settings = config.Current.Server;
        bool bypass = http.Request.Query["bypassMaintenance"] == "true";
        if (
            Version.TryParse(settings.MinimumClientVersion, out var minimum)
            && Version.TryParse(http.Request.Query["clientVersion"], out var version)
            && version < minimum
        )
            return Answer(EntryPointResponseV1.WithUnsupported(settings.UpdateUrl));
        if (faults.Maintenance is { } duration && !bypass)
            return Answer(EntryPointResponseV1.WithMaintenance(duration, clock.GetUtcNow()));
        if (maintenance.Current is { } rest && !bypass)
            return Answer(EntryPointResponseV1.WithMaintenance(rest.Duration.ToTimeSpan(), rest.StartTime.ToDateTimeOffset()));

        // The address by which this client has found the way here.
        var here = new EntrypointResponseServiceV1([$"{http.Request.Scheme}://{http.Request.Host}/"]);
        return Answer(
            new EntryPointResponseV1
            {
                DefaultServer = here,
                AuthenticationServer = here,
                Services = [],
            }
        );
    }

    object? LoginGuest(LoginGuestRequestV2 request, HttpContext http) => Login(LoginKind.Device, request.DeviceInfo?.DeviceId, http);

    object? LoginService(LoginServiceRequestV2 request, HttpContext http) =>
        KindOf(request.AuthAccountCredentials) is { } kind ? Login(kind, request.AuthAccountCredentials.ServiceToken, http) : null;

    LoginResponseV2? Login(LoginKind kind, string? account, HttpContext http)
    {
        if (string.IsNullOrWhiteSpace(account) || account.Length > MostAccountLetters)
            return null;
        maintenance.CheckEntry(http);
        var (token, expires) = players.Login(kind, account, AddressOf(http));
        return new LoginResponseV2(token, expires);
    }

    static IPAddress? AddressOf(HttpContext http) =>
        http.Connection.RemoteIpAddress is { IsIPv4MappedToIPv6: true } mapped ? mapped.MapToIPv4() : http.Connection.RemoteIpAddress;

    object? StartSession(StartSessionRequestV2 request, HttpContext http)
    {
        maintenance.CheckEntry(http);
        if (request.AuthToken is not { } login)
            return null;
        if (!request.LeavesBattle && players.FindByLogin(login) is { } player && matches.IsPlaying(player))
            return new StartSessionResponseV2 { FightsElsewhere = true };
        return players.StartSession(login) is { } session ? new StartSessionResponseV2(session.Token, session.Expires) : null;
    }

    object? LinkAccount(LinkAccountRequestV2 request, HttpContext http)
    {
        var credentials = request.AuthAccountCredentials;
        if (request.AuthToken is not { } login || players.FindByLogin(login) is not { } player || KindOf(credentials) is not { } kind)
            return null;

        var (status, owner) = players.Link(player, kind, credentials.ServiceToken);
        var other = owner?.State.Profile.Base;
        return new LinkAccountResponseV2(
            status,
            other is null ? null : new ExistingPlayerAccountV2(other.Name, other.Avatar?.BasicAvatarIndex ?? 0, other.Avatar?.NftAvatar?.ImageUrl, other.Rating)
        );
    }

    // There is no outside service to ask here, so its token stands for the account.
    static LoginKind? KindOf(AuthAccountCredentialsV2? credentials) =>
        credentials is null || string.IsNullOrWhiteSpace(credentials.ServiceToken) || credentials.ServiceToken.Length > MostAccountLetters
            ? null
            : credentials.ServiceType switch
            {
                AuthServiceAccountType.Corvane => LoginKind.Corvane,
                AuthServiceAccountType.Apple => LoginKind.Apple,
                _ => null,
            };

    static Task<object?> Answer(object answer) => Task.FromResult<object?>(answer);

    void Post<T>(IEndpointRouteBuilder routes, string path, JsonTypeInfo<T> form, Func<T, HttpContext, object?> call)
    {
        string name = path[(path.LastIndexOf('/') + 1)..];
        routes.MapPost(
            path,
            http =>
                AnswerAsync(
                    http,
                    name,
                    async context =>
                    {
                        var request = await JsonSerializer.DeserializeAsync(context.Request.Body, form, context.RequestAborted);
                        return request is null ? null : await InTurnAsync(() => call(request, context), context.RequestAborted);
                    }
                )
        );
    }

    async Task<object?> InTurnAsync(Func<object?> call, CancellationToken cancellation)
    {
        if (Interlocked.Increment(ref waiting) > MostWaiting)
        {
            Interlocked.Decrement(ref waiting);
            throw new RpcException(new Status(StatusCode.Unavailable, "Too many come at once."));
        }
        try
        {
            await places.WaitAsync(cancellation);
        }
        finally
        {
            Interlocked.Decrement(ref waiting);
        }
        try
        {
            return call();
        }
        finally
        {
            places.Release();
        }
    }

    /// <summary>Null as an answer means that the credentials weren't accepted.</summary>
    async Task AnswerAsync(HttpContext http, string name, Func<HttpContext, Task<object?>> call)
    {
        var fault = faults.Next(name);
        if (fault is not null)
            await Task.Delay(fault.Delay, http.RequestAborted);
        if (fault is { Drop: true })
        {
            http.Abort();
            return;
        }
        if (fault?.Status is { } status)
        {
            http.Response.StatusCode = HttpStatusOf(status);
            return;
        }

        object? answer;
        try
        {
            answer = await call(http);
        }
        catch (JsonException)
        {
            http.Response.StatusCode = StatusCodes.Status400BadRequest;
            return;
        }
        catch (Exception trouble) when (StorageTrouble.Explain(trouble, options.DataFolder) is { } sentence)
        {
            log.LogWarning("{Sentence} ({Cause})", sentence, trouble.Message);
            options.TroubleFound(sentence);
            http.Response.StatusCode = StatusCodes.Status507InsufficientStorage;
            return;
        }
        catch (RpcException refusal)
        {
            http.Response.StatusCode = HttpStatusOf(refusal.StatusCode);
            return;
        }
        if (fault is { LoseAnswer: true })
            http.Abort();
        else if (answer is null)
            http.Response.StatusCode = StatusCodes.Status401Unauthorized;
        else
        {
            var form = RecordsJson.Default.GetTypeInfo(answer.GetType())!;
            await http.Response.WriteAsJsonAsync(answer, form, cancellationToken: http.RequestAborted);
        }
    }

    static int HttpStatusOf(StatusCode status) =>
        status switch
        {
            StatusCode.PermissionDenied => StatusCodes.Status403Forbidden,
            StatusCode.Unauthenticated => StatusCodes.Status401Unauthorized,
            StatusCode.ResourceExhausted => StatusCodes.Status429TooManyRequests,
            StatusCode.Unavailable => StatusCodes.Status503ServiceUnavailable,
            _ => StatusCodes.Status500InternalServerError,
        };
}
