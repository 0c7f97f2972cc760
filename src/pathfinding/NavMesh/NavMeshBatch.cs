using Hollin.Navigation;

namespace Loam.ECS.Pathfinding;

/// <summary>
/// Runs the searches of a tick in parallel. Each one only reads the meshes, which don't change meanwhile, and writes to its own slot. The results are
/// therefore the same as in a sequential run.
/// </summary>
sealed class NavMeshBatch
{
    const int TasksPerTurn = 4;

    struct Slot
    {
        public float3 from,
            to;
        public int agentType,
            areas;
        public ListCopyable<float3>? points;
        public PathCompleteState result;
    }

    struct SearchJob(NavMeshWorld world, Slot[] slots) : IWeftJob
    {
        public readonly void Execute(int index)
        {
            ref var slot = ref slots[index];
            if (slot.points == null)
                return;
            var search = NavMeshPathSearch.In(world);
            slot.result = search.Build(slot.from, slot.to, slot.agentType, slot.areas);
            if (slot.result is PathCompleteState.Complete or PathCompleteState.CompletePartial)
                search.CopyCorners(slot.points);
        }
    }

    Slot[] slots = [];

    /// <summary>Only for tasks with <see cref="PathTask.kilnEnabled"/> and without cache. Results of invalid tasks don't change.</summary>
    public void Run(Pathfinding pathfinding, ReadOnlySpan<PathTask> tasks, Path[] results)
    {
        if (slots.Length < tasks.Length)
            slots = new Slot[Math.Max(tasks.Length, slots.Length * 2)];
        for (int i = 0; i < tasks.Length; i++)
        {
            ref readonly var task = ref tasks[i];
            slots[i] = default;
            if (!task.isValid)
                continue;
            results[i] = new Path { graph = pathfinding.GetNearest(task.from, task.constraint).graph };
            if (results[i].graph is NavMeshGraph graph)
                slots[i] = new Slot
                {
                    from = task.from,
                    to = task.to,
                    agentType = graph.agentTypeId,
                    areas = task.constraint.navMeshAreas,
                    points = PoolListCopyable<float3>.Spawn(),
                };
        }
        var job = new SearchJob(pathfinding.navMeshWorld, slots);
        Weft.For(tasks.Length, TasksPerTurn, ref job);
        for (int i = 0; i < tasks.Length; i++)
        {
            if (slots[i].points == null)
                continue;
            results[i].result = slots[i].result;
            if (results[i].isFound)
                results[i].navMeshPoints = slots[i].points;
            else
                PoolListCopyable<float3>.Recycle(slots[i].points);
        }
    }
}
