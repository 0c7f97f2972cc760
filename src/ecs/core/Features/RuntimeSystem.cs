namespace Loam.ECS;

/// <summary>The systems of a group, listed by the passes in which they take part.</summary>
public sealed class RuntimeSystem
{
    internal readonly List<ISystemBase> allSystems = [];
    internal readonly List<IAdvanceTickPre> systemAdvanceTickPre = [];
    internal readonly List<IAdvanceTickBase> systemAdvanceTick = [];
    internal readonly List<IAdvanceTickPost> systemAdvanceTickPost = [];
    internal readonly List<IUpdate> systemUpdates = [];
    internal readonly List<IUpdateLate> systemUpdatesLate = [];
    internal readonly List<IUpdatePost> systemUpdatesPost = [];
    internal readonly List<ILoadableSystem> systemLoadable = [];

    internal T? Get<T>()
        where T : class
    {
        foreach (var system in allSystems)
            if (system is T found)
                return found;
        return null;
    }

    internal void Add(ISystemBase system)
    {
        allSystems.Add(system);
        system.OnConstruct();
        AddTo(systemAdvanceTickPre, system);
        if (system is ISystemFilter filtered)
            systemAdvanceTick.Add(new FilterStep(filtered, filtered.CreateFilter()));
        else
            AddTo(systemAdvanceTick, system);
        AddTo(systemAdvanceTickPost, system);
        AddTo(systemUpdates, system);
        AddTo(systemUpdatesLate, system);
        AddTo(systemUpdatesPost, system);
        AddTo(systemLoadable, system);
    }

    static void AddTo<TStep>(List<TStep> steps, ISystemBase system)
        where TStep : class
    {
        if (system is TStep step)
            steps.Add(step);
    }
}
