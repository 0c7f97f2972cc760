namespace Orrery.Gameplay;

public static class ElixirUtils
{
    /// <summary>The elixir that a tester has chosen for the player, in battles that are made up on this machine; else the player's own.</summary>
    public static int BuildBattleElixir(int playerIndex, int currentElixirId) =>
        ElixirsDebugLocalData.GetElixirs().GetValueOrDefault(playerIndex, currentElixirId);
}
