namespace Orrery.Gameplay;

public sealed class ElixirsDebugLocalData : DebugLocalData<ElixirsDebugLocalData>
{
    /// <summary>Elixir ids by player index.</summary>
    public Dictionary<int, int> elixirs = [];

    protected override string key => "Dev.ElixirsLocalOverrides";

    /// <param name="idElixir">Below 1 to clear the choice.</param>
    public static void SetElixirs(int playerIndex, int idElixir)
    {
        if (idElixir < 1)
            data.elixirs.Remove(playerIndex);
        else
            data.elixirs[playerIndex] = idElixir;
        Save();
    }

    public static Dictionary<int, int> GetElixirs() => data.elixirs;

    public static void Reset()
    {
        data.elixirs.Clear();
        Save();
    }
}
