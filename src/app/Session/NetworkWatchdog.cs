using Orrery.App;

namespace Orrery;

/// <summary>Logs out when the program ends, once the server has answered what the player did last.</summary>
[DontDestroySingleton]
public sealed class NetworkWatchdog : SceneSingleton<NetworkWatchdog>
{
    /// <summary>Sends what the player has changed and the server does not know yet. Set once by the program.</summary>
    public static Func<Task>? lastErrands { get; set; }

    /// <summary>Ends with that logout. Without frames it never does.</summary>
    public static Task loggedOut { get; private set; } = Task.CompletedTask;

    protected override void OnCreated()
    {
        loggedOut = Task.CompletedTask;
        Engine.current.Quitting += Logout;
    }

    protected override void OnDestroyed() => Engine.current.Quitting -= Logout;

    static void Logout() => (loggedOut = LogoutWhenAnswered()).Forget();

    static async Task LogoutWhenAnswered()
    {
        var session = Session.current;
        try
        {
            await (lastErrands?.Invoke() ?? Task.CompletedTask);
            while (CallsThrottle.UntilAnswered() is { IsCompleted: false } calls)
            {
                await calls;
                // An answer may lead to the next call.
                await Engine.current.frame.NextFrame();
            }
        }
        finally
        {
            session.Logout();
        }
    }
}
