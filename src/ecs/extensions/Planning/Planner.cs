using Hollin;

namespace Loam.ECS;

/// <summary>
/// Searches for a sequence of actions that gives the agent a component. Cheap actions are tested first. The cost of a plan includes all tested actions, so
/// plans that are found late seem more expensive than they are.
/// </summary>
sealed class Planner : IDisposable
{
    const int maxSteps = 10_000;

    struct Step
    {
        public bool canRun;
        public bool isClosed;
        public int parent;
        public float cost;

        /// <summary>The cost of the plan including this action.</summary>
        public float h;
    }

    readonly PriorityQueueNative<int> queue = new(NativeKind.Persistent, 32, isMinPriorityQueue: true);
    readonly List<int> path = [];
    Step[] steps = [];
    PlannedGroup group = null!;
    State state = null!;
    Entity agent;

    /// <summary>Indices of the actions in their order. Empty if there is no plan.</summary>
    public readonly List<int> best = [];

    public void Begin(PlannedGroup group, in Entity agent)
    {
        this.group = group;
        this.agent = agent;
        state = Worlds.current.currentState!;
        if (steps.Length < group.nodes.Length)
            steps = new Step[group.nodes.Length];
        for (int i = 0; i < group.nodes.Length; i++)
        {
            var action = group.nodes[i].action;
            steps[i].canRun = action.CanRunPrepare(agent);
            steps[i].cost = action.GetCost(agent);
        }
    }

    /// <summary>Returns the cost of <see cref="best"/>.</summary>
    public float Plan(int goalType)
    {
        best.Clear();
        float bestCost = float.MaxValue;
        for (int i = 0; i < group.nodes.Length; i++)
        {
            if (!steps[i].canRun || !CanStart(group.nodes[i]))
                continue;
            float cost = Traverse(i, goalType, bestCost);
            if (cost >= bestCost)
                continue;
            bestCost = cost;
            best.Clear();
            best.AddRange(path);
        }
        return bestCost;
    }

    public void Dispose() => queue.Dispose();

    bool CanStart(PlannedGroup.Node node)
    {
        if (!HoldsAfter(node, -1))
            return false;
        foreach (var value in node.action.conditions.withValues)
            if (!value.Equals(ComponentTypesRegistry.Get(value.GetType()).ReadObject(state, agent)))
                return false;
        return true;
    }

    float Traverse(int start, int goalType, float mostCost)
    {
        for (int i = 0; i < group.nodes.Length; i++)
            steps[i].isClosed = false;
        queue.Clear();
        Open(start, -1, 0f);
        float total = 0f;
        for (int count = 1; queue.Count > 0; count++)
        {
            if (count == maxSteps)
            {
                Log.Error("Max break");
                return float.MaxValue;
            }
            int current = queue.Dequeue();
            total += steps[current].cost;
            if (Array.IndexOf(group.nodes[current].effects, goalType) >= 0)
            {
                CollectPath(current);
                return total;
            }
            foreach (int next in group.nodes[current].neighbours)
            {
                ref var step = ref steps[next];
                if (!step.canRun || step.cost + total >= mostCost || !HoldsAfter(group.nodes[next], current))
                    continue;
                float h = step.cost + steps[current].h;
                if (!step.isClosed)
                    Open(next, current, h);
                else
                    step.h = math.min(step.h, h);
            }
        }
        return float.MaxValue;
    }

    void Open(int index, int parent, float h)
    {
        ref var step = ref steps[index];
        step.isClosed = true;
        step.parent = parent;
        step.h = h;
        queue.Enqueue(h, index);
    }

    /// <summary>Whether the agent can perform the action after the sequence that ends with <paramref name="last"/>.</summary>
    bool HoldsAfter(PlannedGroup.Node node, int last)
    {
        foreach (int type in node.with)
            if (!HasAfter(type, last))
                return false;
        foreach (int type in node.without)
            if (HasAfter(type, last))
                return false;
        return true;
    }

    bool HasAfter(int type, int last)
    {
        for (int i = last; i >= 0; i = steps[i].parent)
            if (Array.IndexOf(group.nodes[i].effects, type) >= 0)
                return true;
        return state.HasDataBit(agent, type);
    }

    void CollectPath(int last)
    {
        path.Clear();
        for (int i = last; i >= 0; i = steps[i].parent)
            path.Add(i);
        path.Reverse();
    }
}
