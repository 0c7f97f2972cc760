using System.Globalization;
using System.Security.Cryptography;
using System.Text;
using System.Text.Json;
using System.Text.Json.Serialization;
using Hollin;

namespace Loam.Analytics;

/// <summary>
/// Reports starts and events to the attribution firm by signed requests, where it has no library. The game doesn't use it:
/// it says that it is not supported.
/// </summary>
public class DesktopAttributionService(DesktopAttributionService.Settings settings) : AnalyticsService
{
    const string counterKey = "af_counter",
        deviceKey = "af_device_id";

    // The attribution firm expects the first start to be reported twice.
    const int firstOpens = 2;

    static readonly JsonSerializerOptions form = new()
    {
        DefaultIgnoreCondition = JsonIgnoreCondition.WhenWritingNull,
        PropertyNamingPolicy = JsonNamingPolicy.SnakeCaseLower,
    };

    string afDeviceId = "";
    string? customerUserId;
    bool isStarted;

    /// <param name="endpoint">The firm's server for events, without a last slash. https, or http to this machine.</param>
    /// <param name="devKey">Signs the requests.</param>
    public sealed record Settings(Uri endpoint, string devKey, string appId, IReadOnlyList<string>? sharingFilter = null);

    enum RequestType : ulong
    {
        FirstOpenRequest = 100,
        SessionRequest,
        InAppEventRequest,
    }

    sealed record DeviceIDs(string Type, string Value);

    sealed record RequestData(
        string Timestamp,
        string DeviceOsVersion,
        string DeviceModel,
        string AppVersion,
        DeviceIDs[] DeviceIds,
        string RequestId,
        bool LimitAdTracking,
        string? CustomerUserId,
        IReadOnlyList<string>? SharingFilter,
        string? EventName = null,
        IReadOnlyDictionary<string, object>? EventCustomParameters = null
    );

    public override bool IsSupported() => false;

    public override bool IsConnected() => isStarted;

    public override void OnConstruct()
    {
        var preferences = Engine.current.preferences;
        afDeviceId = preferences.GetString(deviceKey);
        if (afDeviceId.Length == 0)
            preferences.Set(deviceKey, afDeviceId = Guid.NewGuid().ToString());
        Start(skipFirst: false);
    }

    public override void OnDeconstruct() => Stop();

    /// <param name="skipFirst">Reports an ordinary start even if it is the first one.</param>
    public void Start(bool skipFirst)
    {
        isStarted = true;
        bool isFirst = !skipFirst && Engine.current.preferences.GetInt(counterKey) < firstOpens;
        Send(CreateRequestData(), isFirst ? RequestType.FirstOpenRequest : RequestType.SessionRequest).Forget();
    }

    /// <summary>No event is sent until the next <see cref="Start"/>.</summary>
    public void Stop() => isStarted = false;

    public override void SetUserId(string userId) => customerUserId = userId;

    public override void AddEvent<T>(T data)
    {
        if (isStarted)
            Send(CreateRequestData() with { EventName = data.GetName(), EventCustomParameters = data.GetDictionary() }, RequestType.InAppEventRequest).Forget();
    }

    /// <summary>Keeps digits, dots, pluses and hyphens, 23 characters at most.</summary>
    public static string TrimDeviceOsVer(string deviceOSVer)
    {
        string text = deviceOSVer.Replace(" (", "").Replace("(", "").Replace(")", "").Replace("%20", "-").Replace(' ', '-');
        text = string.Concat(text.Where(static c => char.IsAsciiDigit(c) || c is '.' or '+' or '-'));
        if (text.StartsWith('-'))
            text = text[1..];
        return text.Length > 23 ? text[..23] : text;
    }

    public static string HmacSha256Digest(string message, string secret) =>
        Convert.ToHexStringLower(HMACSHA256.HashData(Encoding.UTF8.GetBytes(secret), Encoding.UTF8.GetBytes(message)));

    RequestData CreateRequestData()
    {
        var engine = Engine.current;
        return new RequestData(
            engine.time.utcNow.ToUnixTimeMilliseconds().ToString(CultureInfo.InvariantCulture),
            TrimDeviceOsVer(engine.program.system),
            engine.program.device,
            engine.program.version,
            [new DeviceIDs("custom", afDeviceId)],
            Guid.NewGuid().ToString(),
            LimitAdTracking: false,
            customerUserId,
            settings.sharingFilter is { Count: > 0 } filter ? filter : null
        );
    }

    // Failed requests are not repeated.
    async Task Send(RequestData data, RequestType type)
    {
        if (settings.endpoint.Scheme != Uri.UriSchemeHttps && !settings.endpoint.IsLoopback)
            return;
        string path = type switch
        {
            RequestType.FirstOpenRequest => "first_open",
            RequestType.SessionRequest => "session",
            _ => "inapp",
        };
        string json = JsonSerializer.Serialize(data, form);
        var engine = Engine.current;
        var answer = await engine.http.Post(
            $"{settings.endpoint.AbsoluteUri.TrimEnd('/')}/v1.0/c2s/{path}/app/nativepc/{settings.appId}",
            Encoding.UTF8.GetBytes(json),
            headers:
            [
                ("Authorization", HmacSha256Digest(json, settings.devKey)),
                ("user-agent", $"cindermoor/ ({engine.program.system.Replace("(", "").Replace(")", "")})"),
            ]
        );
        if (answer.status is 200 or 202 && type != RequestType.InAppEventRequest)
            engine.preferences.Set(counterKey, engine.preferences.GetInt(counterKey) + 1);
    }
}
