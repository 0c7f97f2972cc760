namespace Orrery.Gameplay;

public static class ElixirUtils
{
    /// <summary>Returns the elixir that a tester has chosen for the player, or the player's own. Only for local battles.</summary>
    public static int BuildBattleElixir(int playerIndex, int currentElixirId) =>
        ElixirsDebugLocalData.GetElixirs().GetValueOrDefault(playerIndex, currentElixirId);
}
