namespace Orrery.Gameplay.Common.Utils;

public static class ElixirUtils
{
    public static int BuildBattleElixir(int playerIndex, int currentElixirId) => currentElixirId;
}
