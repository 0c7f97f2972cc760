using System.Globalization;
using Hollin;
using Trellic;
using Trellic.Tracker;

namespace Loam.Analytics;

/// <summary>Stores events on the disk and uploads them regularly to the game's own collector.</summary>
/// <param name="isStage">The game uses the staging servers.</param>
public sealed class TrellicAnalyticsService(TrellicAnalyticsService.Settings settings, bool isStage) : AnalyticsService
{
    // Identifies this run of the program.
    static readonly string runtimeSessionId = Guid.NewGuid().ToString();

    IEventTracker? tracker;
    CancellationTokenSource? flushCancellationTokenSource;
    Task upload = Task.CompletedTask;
    bool flushPending;

    public sealed class Settings
    {
        /// <summary>The collector's host, without "https". If empty, nothing is recorded or sent.</summary>
        public string host = "";

        /// <summary>Sent with each upload, to authenticate the game.</summary>
        public string accessToken = "";

        /// <summary>Sent together with <see cref="accessToken"/>.</summary>
        public string accessKey = "";

        /// <summary>The game's name at the collector.</summary>
        public string app = "cindermoor";

        /// <summary>The game's name there when it uses the staging servers.</summary>
        public string appStage = "cindermoor_stage";

        /// <summary>Seconds between two uploads.</summary>
        public float flushInterval = 30f;

        /// <summary>With this id the collector can tell a player's sessions apart.</summary>
        public bool sendSessionId = true;
    }

    public override bool IsSupported() => settings.host.Length > 0;

    public override void OnConstruct()
    {
        var engine = Engine.current;
        bool isHere = Uri.TryCreate($"http://{settings.host}/", UriKind.Absolute, out var uri) && uri.IsLoopback;
        tracker = TrellicTrackerBuilder
            .Create()
            .SetRemote(settings.host, settings.accessToken, settings.accessKey, secure: !isHere)
            .Build(isStage ? settings.appStage : settings.app, engine.data.folder is { } folder ? Path.Combine(folder, ".trellic") : null);
        flushCancellationTokenSource = new CancellationTokenSource();
        engine.frame.Interval(settings.flushInterval, _ => Flush(), unscaled: true, flushCancellationTokenSource.Token);
    }

    public override void OnDeconstruct()
    {
        flushCancellationTokenSource?.Cancel();
        tracker?.Dispose();
        (tracker, flushCancellationTokenSource) = (null, null);
    }

    public override void OnApplicationQuit() => OnDeconstruct();

    public override void AddEvent<T>(T data)
    {
        if (tracker == null)
            return;
        var made = tracker.Track(data.GetName(), data.time);
        foreach (var (name, value) in data.GetDictionary() ?? new Dictionary<string, object>())
            _ = value is double or float or int
                ? made.AddNumber(name, Convert.ToDouble(value, CultureInfo.InvariantCulture))
                : made.AddString(name, Convert.ToString(value, CultureInfo.InvariantCulture));
        if (settings.sendSessionId)
            made.AddString("session_id", runtimeSessionId);
        made.Send().Forget();
        flushPending = true;
    }

    void Flush()
    {
        if (tracker == null || !flushPending || !upload.IsCompleted)
            return;
        flushPending = false;
        upload = tracker.Flush();
        upload.Forget();
    }
}
