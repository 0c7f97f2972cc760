namespace Loam.ECS;

/// <summary>The systems of a group, listed by the passes in which they take part.</summary>
public sealed class RuntimeSystem
{
    internal readonly List<ISystemBase> allSystems = [];
    internal readonly List<Step> systemAdvanceTickPre = [];
    internal readonly List<Step> systemAdvanceTick = [];
    internal readonly List<Step> systemAdvanceTickPost = [];
    internal readonly List<Step> systemUpdates = [];
    internal readonly List<Step> systemUpdatesLate = [];
    internal readonly List<Step> systemUpdatesPost = [];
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
        var every = (system as IAdvanceTickStep)?.step ?? Tick.One;
        if (system is IAdvanceTickPre pre)
            systemAdvanceTickPre.Add(new Step(system, pre.AdvanceTickPre, every));
        if (system is ISystemFilter filtered)
            systemAdvanceTick.Add(new Step(system, new FilterStep(filtered, filtered.CreateFilter()).Run, every));
        else if (system is IAdvanceTick main)
            systemAdvanceTick.Add(new Step(system, main.AdvanceTick, every));
        if (system is IAdvanceTickPost post)
            systemAdvanceTickPost.Add(new Step(system, post.AdvanceTickPost, every));
        if (system is IUpdate update)
            systemUpdates.Add(new Step(system, update.Update, Tick.One));
        if (system is IUpdateLate late)
            systemUpdatesLate.Add(new Step(system, late.UpdateLate, Tick.One));
        if (system is IUpdatePost last)
            systemUpdatesPost.Add(new Step(system, last.UpdatePost, Tick.One));
        if (system is ILoadableSystem loadable)
            systemLoadable.Add(loadable);
    }
}
