using Hollin;
using Hollin.Screens;

namespace Orrery.Console;

/// <summary>Shows debug information over a battle and enables keys that roll it back. The choices are stored.</summary>
public sealed class OverlayCommands : ConsoleModule
{
    const string pingKey = "Dev.PingInfo",
        botKey = "Dev.BotInfo";

    public override string Alias => "overlay";
    public override string Help => "Figures over the picture. In a battle A goes back 8 ticks and S 40, which must change nothing.";

    protected override void OnStart()
    {
        Add<RollbackKeys>();
        if (IsOn(pingKey))
            Add<PingInfo>();
        if (IsOn(botKey))
            Add<BotInfo>();
    }

    [ConsoleCommand("Shows or hides the delay to the other player: least, average, median, greatest."), QuickLink("Battle/Show Ping")]
    public static void Ping() => Toggle<PingInfo>(pingKey);

    [ConsoleCommand("Shows or hides how hard bots play."), QuickLink("Battle/Show Bot")]
    public static void Bot() => Toggle<BotInfo>(botKey);

    static void Toggle<T>(string key)
        where T : Overlay, new()
    {
        if (IsOn(key))
            Engine.current.scenes.FindFirst<T>()?.prop.Destroy();
        else
            Add<T>();
        Engine.current.preferences.Set(key, IsOn(key) ? 0 : 1);
    }

    static void Add<T>()
        where T : Scenescript, new()
    {
        var prop = new Sceneprop(typeof(T).Name);
        prop.SurviveSceneLoads();
        prop.Add<T>();
    }

    static bool IsOn(string key) => Engine.current.preferences.GetInt(key) == 1;
}
