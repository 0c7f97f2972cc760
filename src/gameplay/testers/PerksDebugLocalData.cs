namespace Orrery.Gameplay;

public sealed class PerksDebugLocalData : DebugLocalData<PerksDebugLocalData>
{
    /// <summary>Perks by unit type id.</summary>
    public Dictionary<int, HashSet<int>> perks = [];

    protected override string key => "Dev.PerksLocalOverrides";

    public static void SetPerks(int unitId, IReadOnlyCollection<int>? indices)
    {
        if (indices is not { Count: > 0 })
            data.perks.Remove(unitId);
        else
            data.perks[unitId] = [.. indices];
        Save();
    }

    public static HashSet<int>? GetPerks(int unitId) => data.perks.GetValueOrDefault(unitId);

    public static HashSet<int> GetUnitIds() => [.. data.perks.Keys];

    public static void Reset()
    {
        data.perks.Clear();
        Save();
    }
}
