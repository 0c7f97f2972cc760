namespace Loam.ECS;

/// <summary>The groups of a world. Register them while the battle is loading, in the same order on every peer.</summary>
public sealed class GOAPModule : IModuleBase
{
    readonly List<PlannedGroup> groups = [];

    IEnumerable<GOAPAction> actions => groups.SelectMany(static planned => planned.group.actions);

    public World world { get; set; } = null!;

    /// <summary>Registering a group again returns the same id.</summary>
    public GOAPGroupId Register(GOAPGroup group)
    {
        int index = groups.FindIndex(known => known.group == group);
        if (index >= 0)
            return (uint)index + 1;
        // Groups can share actions.
        foreach (var action in group.actions.Except(actions))
            action.DoAwake(world.GetFeature<GOAPFeature>()!);
        groups.Add(new PlannedGroup(group));
        return (uint)groups.Count;
    }

    public GOAPGroup? GetGroupById(GOAPGroupId id) => Find(id)?.group;

    public GOAPAction? GetAction(GOAPGroupId id, int index) =>
        Find(id)?.group is { } group && (uint)index < (uint)group.actions.Length ? group.actions[index] : null;

    internal PlannedGroup? Find(GOAPGroupId id) => id.v - 1 < groups.Count ? groups[(int)id.v - 1] : null;

    void IModuleBase.OnConstruct() { }

    void IModuleBase.OnDeconstruct()
    {
        foreach (var action in actions.Distinct())
            action.Dispose();
        groups.Clear();
    }
}
