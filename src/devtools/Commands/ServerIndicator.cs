using Cindermoor.Interop;
using Hollin;
using Orrery.App;

namespace Orrery.Console;

/// <summary>Shows a mark on the screen if the game doesn't use the default servers.</summary>
static class ServerIndicator
{
    public const string refusal = "The login travels to that address, so it must begin with https://, or with http:// on this machine.";

    public static bool IsAllowed(string address) => Uri.TryCreate(address, UriKind.Absolute, out var uri) && UriUtilities.MayCarryCredentials(uri);

    /// <summary>Call it after each change of an address.</summary>
    public static void Update()
    {
        BattleServerInfo.overrideAlias = static () => string.Join(", ", Names());
        var mark = Engine.current.scenes.FindFirst<BattleServerInfo>();
        if (!Names().Any())
            mark?.prop.Destroy();
        else if (mark == null)
        {
            var prop = new Sceneprop("BattleServerInfoOverride");
            prop.SurviveSceneLoads();
            prop.Add<BattleServerInfo>();
        }
    }

    static IEnumerable<string> Names()
    {
        if (Uri.TryCreate(NetworkSettings.overrideEntrypointUrl, UriKind.Absolute, out var entrypoint))
            yield return entrypoint.Authority;
        if (BattleSessionUri.overrideAlias is { } alias)
            yield return alias;
    }
}
