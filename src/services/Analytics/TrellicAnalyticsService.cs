using System.Globalization;
using Hollin;
using Trellic;
using Trellic.Tracker;

namespace Loam.Analytics;

/// <summary>Keeps events on the disk and brings them to the game's own collector from time to time.</summary>
/// <param name="isStage">The game plays on the servers for trials.</param>
public sealed class TrellicAnalyticsService(TrellicAnalyticsService.Settings settings, bool isStage) : AnalyticsService
{
    // Tells the runs of the program apart.
    static readonly string runtimeSessionId = Guid.NewGuid().ToString();

    IEventTracker? tracker;
    CancellationTokenSource? flushCancellationTokenSource;
    Task upload = Task.CompletedTask;
    bool flushPending;

    public sealed class Settings
    {
        /// <summary>The collector's host, without "https". Empty: nothing is recorded or sent.</summary>
        public string host = "";

        /// <summary>Shown to the collector with each upload.</summary>
        public string accessToken = "";

        /// <summary>The same.</summary>
        public string accessKey = "";

        /// <summary>What the game is called there.</summary>
        public string app = "cindermoor";

        /// <summary>The same on the servers for trials.</summary>
        public string appStage = "cindermoor_stage";

        /// <summary>Seconds between two uploads.</summary>
        public float flushInterval = 30f;

        /// <summary>Lets the collector tell the runs of a player apart.</summary>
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
