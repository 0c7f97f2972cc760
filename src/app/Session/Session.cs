using Cindermoor.Interop.EntryPoint.V1;
using Cindermoor.Interop.Identity;
using Orrery.App;

namespace Orrery;

/// <summary>
/// Finds the backend, logs the player in and watches the line. Everything that talks to the backend follows
/// <see cref="statusChanged"/>.
/// </summary>
public sealed class Session : IDisposable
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

    readonly ServerWatch watch;
    CancellationTokenSource? attempt;
    bool wasTakenOver,
        isOtherWindowPlaying;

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

    /// <summary>Has the server ended the session? Nothing can be asked until the next login.</summary>
    public bool isRefused { get; private set; }

    // The order matters: clients exist before the stream of events starts.
    Session()
    {
        services = new ServiceClients(this);
        serverEvents = new ServerEvents(this);
        watch = new ServerWatch(serverEvents.ListenAnew, () => onConnectionLost?.Invoke());
        serverEvents.pingEvent += watch.Hear;
        serverEvents.doubleLoginEvent += OnDoubleLoginEvent;
        serverEvents.maintenanceEvent += OnMaintenanceEvent;
        serverEvents.reloadEvent += OnReloadEvent;
        serverEvents.unauthenticatedEvent += OnUnauthenticatedEvent;
    }

    /// <summary>
    /// Asks the entry point where the servers are. Tries again a few times; trouble with the line is a status. A newer
    /// attempt, or a logout, cancels it.
    /// </summary>
    public async Task<Status> FetchEntrypoint()
    {
        var cancel = BeginAttempt();
        SetStatus(await RequestEntrypoint(Status.EntryPointFetched, cancel));
        return status;
    }

    /// <summary>
    /// Logs in with what is stored, else on the login screen, for as long as the player takes. A newer login, or a
    /// logout, cancels it.
    /// </summary>
    /// <param name="deviceId">Stands for a player who plays as a guest. Only the program's own server is told it.</param>
    /// <exception cref="ForbiddenException">The account has been deleted.</exception>
    /// <exception cref="LoginServerException">The login server can't be reached. What is stored is still there.</exception>
    public async Task<Status> Login(string deviceId)
    {
        if (status == Status.LoggedIn)
            return status;
        var cancel = BeginAttempt();
        if (isOtherWindowPlaying)
            await LoginWindows.AwaitOtherWindow(cancel);
        isOtherWindowPlaying = false;
        (nextMaintenanceChange, announcedMaintenance, hasNewRules, isRefused) = (null, null, false, false);
        // The server may be another one after the wait.
        var found = await RequestEntrypoint(Status.LoggedIn, cancel);
        if (found == Status.LoggedIn)
            pass = await StartSession(deviceId, cancel);
        SetStatus(found);
        return status;
    }

    /// <summary>Ends the session. Calls that still run end with it.</summary>
    public void Logout()
    {
        attempt?.Cancel();
        attempt = null;
        SetStatus(Status.LoggedOut);
        watch.Stop();
        // What came ahead belongs to the account that has left.
        UnaryCallCache.Clear();
    }

    public void Dispose()
    {
        Logout();
        serverEvents.pingEvent -= watch.Hear;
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

    /// <summary>
    /// The server's time in UTC: that of its last word and what has passed since. The player's clock plays a part only
    /// before the first one.
    /// </summary>
    public DateTime GetServerTime() => watch.GetServerTime();

    /// <summary>Has it been announced, and not begun?</summary>
    public bool IsStillToCome(MaintenanceChange change) =>
        change.IsMaintenance && change.StartTime is { } start && start.ToDateTime() > GetServerTime().AddSeconds(1);

    CancellationToken BeginAttempt()
    {
        attempt?.Cancel();
        attempt = new CancellationTokenSource();
        return attempt.Token;
    }

    async Task<Status> RequestEntrypoint(Status whenFound, CancellationToken cancel)
    {
        if (await Entrypoint.AskPatiently(cancel) is not { } answer)
            return Status.EntrypointUnreachable;
        entrypoint = answer;
        return answer.UpdateRequired ? Status.UpdateRequired
            : answer.Maintenance != null ? Status.Maintenance
            : whenFound;
    }

    async Task<CallsPass> StartSession(string deviceId, CancellationToken cancel)
    {
        identity?.Dispose();
        string server = NetworkSettings.foreignServer,
            account = server.Length == 0 ? deviceId : GuestAccount.SecretFor(GuestAccount.KeyOf(deviceId), server);
        var who = identity = new Identity(entrypoint!.AuthenticationServer, account, Engine.current.program.device)
        {
            leavesBattle = isStillOn => LoginWindows.AwaitOtherBattle(isStillOn, cancel),
        };
        if (!await who.TryStartSessionWithExistingTokens() || who.sessionToken.isEmpty)
        {
            (bool isNews, wasTakenOver) = (wasTakenOver, false);
            await LoginWindows.Login(who, isNews, cancel);
        }
        cancel.ThrowIfCancellationRequested();
        var frame = Engine.current.frame;
        return new CallsPass(who.sessionToken.sessionToken!, () => LoginAgain(who, frame));
    }

    // Calls are refused on any thread; a login belongs on the main one.
    static Task<string?> LoginAgain(Identity who, FrameLoop frame)
    {
        var promise = new TaskCompletionSource<string?>(TaskCreationOptions.RunContinuationsAsynchronously);
        frame.Post(() => Login().Forget());
        return promise.Task;

        async Task Login()
        {
            string? token = null;
            try
            {
                Log.Info("The session has expired. The game logs in again.");
                token = await who.TryStartSessionAgain() ? who.sessionToken.sessionToken : null;
            }
            finally
            {
                promise.SetResult(token);
            }
        }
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

    void OnUnauthenticatedEvent()
    {
        isRefused = true;
        watch.Stop();
        watch.HideNoConnection();
    }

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
