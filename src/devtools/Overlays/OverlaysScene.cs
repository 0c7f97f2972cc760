using Hollin;

namespace Orrery.Console;

/// <summary>Shows all overlays together, with sample values.</summary>
static class OverlaysScene
{
    public static void Fill(Scene scene)
    {
        PingInfo.ping = static () => (0.021, 0.034, 0.032, 0.118);
        BattleServerInfo.overrideAlias = static () => "stage-2";
        var prop = new Sceneprop("Overlays");
        prop.Add<FPSCounter>();
        prop.Add<PingInfo>();
        prop.Add<BotInfo>();
        prop.Add<BattleServerInfo>();
        prop.Add<ErrorConsoleShowIndicator>(e => (e.show, e.size) = (true, 20f));
    }
}
