namespace Orrery;

/// <summary>Logs out when the program ends.</summary>
[DontDestroySingleton]
public sealed class NetworkWatchdog : SceneSingleton<NetworkWatchdog>
{
    protected override void OnCreated() => Engine.current.Quitting += Logout;
    protected override void OnDestroyed() => Engine.current.Quitting -= Logout;

    static void Logout() => Net.Session.current.Logout();
}
