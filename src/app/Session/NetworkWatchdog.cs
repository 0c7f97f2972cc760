using Orrery.App;

namespace Orrery;

/// <summary>Logs out when the program ends, once the server has answered what the player did last.</summary>
[DontDestroySingleton]
public sealed class NetworkWatchdog : SceneSingleton<NetworkWatchdog>
{
    protected override void OnCreated() => Engine.current.Quitting += Logout;
    protected override void OnDestroyed() => Engine.current.Quitting -= Logout;

    static void Logout() => LogoutWhenAnswered().Forget();

    static async Task LogoutWhenAnswered()
    {
        var session = Net.Session.current;
        while (CallsThrottle.UntilAnswered() is { IsCompleted: false } calls)
        {
            await calls;
            // An answer may lead to the next call.
            await Engine.current.frame.NextFrame();
        }
        session.Logout();
    }
}
