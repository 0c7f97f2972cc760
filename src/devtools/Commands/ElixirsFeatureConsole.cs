using Hollin;
using Hollin.Screens;
using Orrery.Gameplay;

namespace Orrery.Console;

/// <summary>Sets the players' elixirs for battles that are created on this machine.</summary>
public sealed class ElixirsFeatureConsole : ConsoleModule
{
    public override string Alias => "elixirs";
    public override string Help => "Elixirs in local battles";

    [ConsoleCommand, QuickLink("Gameplay/_Elixirs/Print")]
    public static void PrintElixirs()
    {
        var chosen = ElixirsDebugLocalData.GetElixirs();
        Log.Info(chosen.Count == 0 ? "There is no override elixirs" : "Have override elixirs:");
        foreach (var (player, elixir) in chosen)
            Log.Info($"Player index {player} has elixir: {elixir}");
    }

    [ConsoleCommand("The first and the second player's elixir; 0 for none."), QuickLink("Gameplay/_Elixirs/Set")]
    public static void SetElixirs(int elixir1, int elixir2)
    {
        ElixirsDebugLocalData.SetElixirs(1, elixir1);
        ElixirsDebugLocalData.SetElixirs(2, elixir2);
    }

    [ConsoleCommand, QuickLink("Gameplay/_Elixirs/Reset")]
    public static void Reset() => ElixirsDebugLocalData.Reset();
}
