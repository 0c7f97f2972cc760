namespace Orrery.Gameplay;

public sealed class ElixirsDebugLocalData : DebugLocalData<ElixirsDebugLocalData>
{
    /// <summary>From player index to elixir id.</summary>
    public Dictionary<int, int> elixirs = [];

    protected override string key => "Dev.ElixirsLocalOverrides";

    /// <param name="idElixir">Below 1 to take the choice back.</param>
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
