namespace Loam.ECS.Pathfinding;

/// <summary>
/// Takes the requests for one kind of path in the main step of a tick and answers them all when the tick's systems have
/// run. Requests stay on their entities as long as the battle has no manager.
/// </summary>
public abstract class BuildPathSystem<TMod, TProcessor>(PathType kind) : SystemBase, ISystemFilter, IAdvanceTickPre, IAdvanceTickPost
    where TMod : struct, IPathModifier
    where TProcessor : struct, IPathfindingProcessor
{
    protected PathfindingFeature pathfindingFeature = null!;
    PathTask[] pathTasks = new PathTask[16];
    int idx;

    public override void OnConstruct() => this.GetFeature(out pathfindingFeature);

    public abstract Filter CreateFilter();

    public void AdvanceTickPre(in float deltaTime) => idx = 0;

    public void AdvanceTick(in Entity entity, in float deltaTime)
    {
        ref readonly var request = ref entity.Read<CalculatePath>();
        if (request.pathType != kind || pathfindingFeature.GetEntityInstance() == null)
            return;
        if (idx == pathTasks.Length)
            Array.Resize(ref pathTasks, idx * 2);
        pathTasks[idx++] = Pathfinding.CalculatePathTask(
            entity,
            request.from,
            request.to,
            request.alignToGraphNodes,
            request.constraint,
            request.kilnEnabled,
            request.cacheEnabled
        );
        entity.Remove<CalculatePath>();
    }

    public void AdvanceTickPost(in float deltaTime)
    {
        if (idx == 0 || pathfindingFeature.GetEntityInstance() is not { } pathfinding)
            return;
        var tasks = pathTasks.AsSpan(0, idx);
        idx = 0;
        pathfinding.RunTasks<TMod, TProcessor>(tasks, out var results);
        for (int i = 0; i < tasks.Length; i++)
        {
            // The entity may have gone since it asked.
            if (tasks[i].entity.IsAlive())
                Answer(tasks[i], results[i]);
            results[i].Recycle();
        }
    }

    void Answer(in PathTask task, in Path path)
    {
        if (path.isFound)
            SetResult(task, path);
        else
            RemoveResult(task.entity);
    }

    protected abstract void SetResult(in PathTask task, in Path path);
    protected abstract void RemoveResult(in Entity entity);
}
