using Cindermoor.Interop.EntryPoint.V1;
using Orrery.App;

namespace Orrery;

/// <summary>
/// Finds the backend, logs the player in and watches the line. Everything that talks to the backend follows
/// <see cref="statusChanged"/>.
/// </summary>
public sealed partial class Session : IDisposable
{
    public enum Status : byte
    {
        LoggedOut,
        LoggedIn,

        /// <summary>The server wants a newer client.</summary>
        UpdateRequired,

        Maintenance,
        EntrypointUnreachable,

        /// <summary>Marks a failed attempt within a login; never told to anybody.</summary>
        AuthenticationFailed,

        EntryPointFetched,
    }

    static Session? only;

    /// <summary>Made on first use. One that was disposed makes room for the next.</summary>
    public static Session current => only ??= new Session();

    /// <summary>Told on the main thread, after <see cref="services"/> have followed. A handler that throws fails the login.</summary>
    public event Action<Session, Status>? statusChanged;

    /// <summary>The server has been silent for too long.</summary>
    public event Action? onConnectionLost;

    public Status status { get; private set; }

    /// <summary>The last answer of the entry point, if there was one.</summary>
    public EntryPointResponseV1? entrypoint { get; private set; }

    /// <summary>Who is logged in, and how. Null before the first login.</summary>
    public Identity? identity { get; private set; }

    /// <summary>Goes with all calls since the last login.</summary>
    internal CallsPass? pass { get; private set; }

    public ServiceClients services { get; }
    public ServerEvents serverEvents { get; }

    /// <summary>A maintenance that has begun since the login, or null.</summary>
    public MaintenanceChange? nextMaintenanceChange { get; private set; }

    /// <summary>A maintenance that was announced since the login, or null.</summary>
    public MaintenanceChange? announcedMaintenance { get; private set; }

    /// <summary>Has the server changed its content since the login?</summary>
    public bool hasNewRules { get; private set; }

    // The order matters: clients exist before the stream of events starts.
    Session()
    {
        services = new ServiceClients(this);
        serverEvents = new ServerEvents(this);
        serverEvents.pingEvent += OnServerPingEvent;
        serverEvents.doubleLoginEvent += OnDoubleLoginEvent;
        serverEvents.maintenanceEvent += OnMaintenanceEvent;
        serverEvents.reloadEvent += OnReloadEvent;
        serverEvents.unauthenticatedEvent += OnUnauthenticatedEvent;
    }

    /// <summary>Ends the session. Calls that still run end with it.</summary>
    public void Logout()
    {
        attempt?.Cancel();
        attempt = null;
        SetStatus(Status.LoggedOut);
        StopNoConnectionTimer();
        // What came ahead belongs to the account that has left.
        UnaryCallCache.Clear();
    }

    public void Dispose()
    {
        Logout();
        serverEvents.pingEvent -= OnServerPingEvent;
        serverEvents.doubleLoginEvent -= OnDoubleLoginEvent;
        serverEvents.maintenanceEvent -= OnMaintenanceEvent;
        serverEvents.reloadEvent -= OnReloadEvent;
        serverEvents.unauthenticatedEvent -= OnUnauthenticatedEvent;
        services.Dispose();
        serverEvents.Dispose();
        identity?.Dispose();
        identity = null;
        if (only == this)
            only = null;
    }

    /// <returns>False when somebody could not follow; a login is then taken back.</returns>
    bool SetStatus(Status newStatus)
    {
        if (newStatus == status)
            return true;
        status = newStatus;
        bool allFollowed = true;
        foreach (var handler in Delegate.EnumerateInvocationList(statusChanged))
        {
            try
            {
                handler(this, newStatus);
            }
            catch (Exception e)
            {
                allFollowed = false;
                Trouble.Report(e, $"The session cannot become {newStatus}");
                if (newStatus == Status.LoggedIn)
                    break;
            }
        }
        if (!allFollowed && newStatus == Status.LoggedIn)
            SetStatus(Status.LoggedOut);
        return allFollowed;
    }

    void OnDoubleLoginEvent(DoubleLogin _)
    {
        Logout();
        isOtherWindowPlaying = Engine.current.data.IsShared();
        if (!isOtherWindowPlaying)
        {
            IdentityStorage.Clear();
            wasTakenOver = true;
        }
        AppUtils.ReloadGame();
    }

    /// <summary>Has it been announced, and not begun?</summary>
    public bool IsStillToCome(MaintenanceChange change) =>
        change.IsMaintenance && change.StartTime is { } start && start.ToDateTime() > GetServerTime().AddSeconds(1);

    void OnReloadEvent(ReloadRequest _) => hasNewRules = true;

    void OnMaintenanceEvent(MaintenanceChange change)
    {
        if (NetworkSettings.config.bypassMaintenance)
            return;
        bool isStillToCome = IsStillToCome(change);
        announcedMaintenance = isStillToCome ? change : null;
        nextMaintenanceChange = change.IsMaintenance && !isStillToCome ? change : null;
    }
}
