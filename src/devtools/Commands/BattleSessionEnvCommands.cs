using Hollin;
using Hollin.Screens;
using Orrery.App;

namespace Orrery.Console;

/// <summary>Redirects battles to another server.</summary>
public sealed class BattleSessionEnvCommands : ConsoleModule
{
    public override string Alias => "battle";

    protected override void OnStart() => InitOverrideUri();

    [ConsoleCommand("A short name for the screen, and the address."), QuickLink("Network/BattleEnv/Set Server")]
    public static string SetBattleServer(string alias, string server)
    {
        if (server.Length > 0 && !ServerIndicator.IsAllowed(server))
            return ServerIndicator.refusal;
        Engine.current.preferences.Set(Constants.PREF_DEV_BATTLE_OVERRIDE_URI, server);
        Engine.current.preferences.Set(Constants.PREF_DEV_BATTLE_OVERRIDE_ALIAS, alias);
        InitOverrideUri();
        return BattleSessionUri.overrideUri == null ? "Battles go to the usual servers." : $"Battles go to {alias}.";
    }

    [ConsoleCommand, QuickLink("Network/BattleEnv/Reset Server")]
    public static void ResetBattleServer()
    {
        Engine.current.preferences.Delete(Constants.PREF_DEV_BATTLE_OVERRIDE_URI);
        Engine.current.preferences.Delete(Constants.PREF_DEV_BATTLE_OVERRIDE_ALIAS);
        InitOverrideUri();
    }

    static void InitOverrideUri()
    {
        BattleSessionUri.Load();
        ServerIndicator.Update();
    }
}
