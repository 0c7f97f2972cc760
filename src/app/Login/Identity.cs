using System.Text.Json;
using System.Text.Json.Serialization.Metadata;
using Cindermoor.Interop.EntryPoint.V1;
using Cindermoor.Interop.Identity;
using Loam.Analytics;
using Orrery.App;

namespace Orrery;

/// <summary>One login: turns a device or an outside account into a session. Main thread only.</summary>
public sealed partial class Identity : IDisposable
{
    readonly Uri authenticationServer;
    readonly string? deviceId,
        deviceModel;
    readonly CancellationTokenSource disposeCancellation = new();

    /// <summary>Empty until a session has started.</summary>
    public SessionToken sessionToken { get; private set; }

    public LoginType sessionLoginType { get; private set; }

    /// <summary>An account that was stored here may no longer come in.</summary>
    internal bool isClosed { get; private set; }

    /// <summary>
    /// Asked when the player is in a battle on another machine, with a question whether he still is. True when he gives it up for a
    /// game here.
    /// </summary>
    internal Func<Func<Task<bool>>, Task<bool>>? leavesBattle { get; init; }

    internal Identity(EntrypointResponseServiceV1? servers, string deviceId, string deviceModel)
    {
        authenticationServer = servers?.GetUrl(NetworkSettings.GetSchemePreferences()) ?? throw new TroubleException("The entry point names no login server.");
        if (!UriUtilities.MayCarryCredentials(authenticationServer))
            throw new TroubleException("The login server's address must begin with https, or with http on this machine.");
        (this.deviceId, this.deviceModel) = (deviceId, deviceModel);
    }

    /// <summary>Ends the exchanges that still run.</summary>
    public void Dispose() => disposeCancellation.Cancel();

    /// <summary>After another account has been linked and logged in with; the session goes on.</summary>
    public void SwitchSessionLoginType(LoginType type) => sessionLoginType = type;

    /// <returns>The login, or null when the server did not give one.</returns>
    /// <exception cref="ForbiddenException">Whoever runs the server has closed the account.</exception>
    /// <exception cref="TooManyNewPlayersException">Somebody who is known here would have got in.</exception>
    public async Task<string?> GameLoginAsGuest()
    {
        var request = new LoginGuestRequestV2(new DeviceInfoV2(deviceId, deviceModel, GetPlatform(), null));
        var answer = await Post<LoginGuestRequestV2, LoginResponseV2>("login", "login_guest", request);
        if (answer.statusCode == 403)
            throw new ForbiddenException();
        if (answer.statusCode == 429)
            throw new TooManyNewPlayersException();
        string? token = answer.result?.AuthToken;
        IdentityStorage.SetGuestToken(token);
        return token;
    }

    /// <returns>The login, or null when the server did not give one.</returns>
    /// <exception cref="ForbiddenException">The account has been deleted.</exception>
    public async Task<string?> LoginService(AuthServiceAccountType serviceType, string token)
    {
        var answer = await Post<LoginServiceRequestV2, LoginResponseV2>(
            "login",
            "login_service",
            new LoginServiceRequestV2(device, new AuthAccountCredentialsV2(serviceType, token))
        );
        if (answer.statusCode == 403)
            throw new ForbiddenException();
        Report("client_login", serviceType.ToString(), answer.result != null);
        if (serviceType == AuthServiceAccountType.Corvane && answer.result != null)
            Analytics.AddEvent("login_corvane");
        IdentityStorage.SetServiceToken(serviceType, answer.result?.AuthToken);
        return answer.result?.AuthToken;
    }

    /// <param name="isOwnBattle">A battle that the player is in is this game's.</param>
    /// <returns>Whether there is a session now. Without one the last session's token stays.</returns>
    public async Task<bool> StartSession(LoginAuthToken authToken, bool isOwnBattle = false) => (await RequestSession(authToken, isOwnBattle)).result != null;

    /// <returns>Null when the server gave no answer.</returns>
    /// <exception cref="ForbiddenException">The account has been deleted.</exception>
    public async Task<LinkAccountResponseV2?> LinkAccount(string authToken, AuthServiceAccountType serviceType, string serviceToken)
    {
        var answer = await Post<LinkAccountRequestV2, LinkAccountResponseV2>(
            "link",
            "link_account",
            new LinkAccountRequestV2(authToken, new AuthAccountCredentialsV2(serviceType, serviceToken))
        );
        if (answer.statusCode == 403)
            throw new ForbiddenException();
        Report("client_link_account", serviceType.ToString(), answer.result != null);
        if (serviceType == AuthServiceAccountType.Corvane && answer.result != null)
            Analytics.AddEvent("login_corvane");
        return answer.result;
    }

    // The server knows one kind of client.
    public static Platform GetPlatform() => Platform.Android;

    DeviceInfoV2 device => new(deviceId, deviceModel, GetPlatform(), Analytics.GetConversionDataCampaign());

    async Task<Response<StartSessionResponseV2>> RequestSession(LoginAuthToken authToken, bool isOwnBattle = false)
    {
        sessionLoginType = LoginType.None;
        var answer = await Request(isOwnBattle || leavesBattle == null);
        if (answer.result?.FightsElsewhere == true && await leavesBattle!(async () => (answer = await Request(false)).result?.FightsElsewhere == true))
            answer = await Request(true);
        Report("client_start_session", authToken.type.ToString(), answer.result != null);
        if (answer.result is { } session)
            (sessionToken, sessionLoginType) = (new SessionToken(session.SessionToken, session.ExpirationTime), authToken.type);
        return answer;

        Task<Response<StartSessionResponseV2>> Request(bool leavesBattle) =>
            Post<StartSessionRequestV2, StartSessionResponseV2>(
                "session",
                "start_session",
                new StartSessionRequestV2(authToken.token, device) { LeavesBattle = leavesBattle }
            );
    }

    // Bodies and answers hold credentials: neither they nor what a parser quotes of them may reach the log.
    async Task<Response<TAnswer>> Post<TRequest, TAnswer>(string area, string call, TRequest request)
        where TAnswer : class
    {
        string url = $"{authenticationServer}{area}/{NetworkSettings.config.serverConfig.apiVersion}/{call}";
        byte[] body = JsonSerializer.SerializeToUtf8Bytes(request, FormOf<TRequest>());
        var answer = await Engine.current.http.Post(url, body, cancel: disposeCancellation.Token);
        if (!answer.isSuccess)
        {
            Log.Info($"{call} failed: {answer.error}");
            return new(null, answer.status);
        }
        try
        {
            return new(JsonSerializer.Deserialize(answer.bytes, FormOf<TAnswer>()), answer.status);
        }
        catch (JsonException)
        {
            Log.Info($"The answer to {call} makes no sense.");
            return new(null, answer.status);
        }
    }

    static JsonTypeInfo<T> FormOf<T>() => (JsonTypeInfo<T>)RecordsJson.Default.GetTypeInfo(typeof(T))!;

    static void Report(string name, string service, bool success) =>
        Analytics.AddEvent(Data.Default.SetName(name).AddData("service", service).AddData("success", success));
}
