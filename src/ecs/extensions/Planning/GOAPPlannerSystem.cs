using Hollin;

namespace Loam.ECS;

/// <summary>Gives idle agents the first action of their best plan.</summary>
public sealed class GOAPPlannerSystem : SystemBase, ISystemFilter
{
    readonly Planner planner = new();
    GOAPFeature feature = null!;
    GOAPModule module = null!;

    public override void OnConstruct()
    {
        this.GetFeature(out feature);
        module = world.GetModule<GOAPModule>()!;
    }

    public override void OnDeconstruct() => planner.Dispose();

    public Filter CreateFilter() => Filter.Create("Filter-GOAPPlannerSystem").With<GOAPEntityGroup>().Without<GOAPEntityPlan>().Push();

    public void AdvanceTick(in Entity agent, in float deltaTime)
    {
        var groupId = agent.Read<GOAPEntityGroup>().groupId;
        if (module.Find(groupId) is not { } group || FindNextAction(group, groupId, agent) is not (>= 0 and var next))
            return;
        ref var previous = ref agent.Get<GOAPEntityPrevPlan>();
        if (previous.groupId != groupId || previous.nextActionIdx != next)
        {
            previous = new GOAPEntityPrevPlan { groupId = groupId, nextActionIdx = next };
            group.nodes[next].action.PerformBegin(agent);
            // An action can end its agent, whose id then belongs to another entity.
            if (!agent.IsAlive())
                return;
        }
        if (feature.showDebug)
            Log.Info($"Set plan: {agent}");
        agent.Set(new GOAPEntityPlan { groupId = groupId, nextActionIdx = next });
    }

    int FindNextAction(PlannedGroup group, GOAPGroupId groupId, in Entity agent)
    {
        int next = -1;
        float min = float.MaxValue;
        var previous = agent.Read<GOAPEntityPrevPlan>();
        planner.Begin(group, agent);
        for (int i = 0; i < group.goalTypes.Length; i++)
        {
            float weight = group.group.goals[i].GetWeight(agent);
            if (weight <= 0f || world.currentState!.HasDataBit(agent, group.goalTypes[i]))
                continue;
            float cost = planner.Plan(group.goalTypes[i]) * (1f / weight);
            // The agent doesn't repeat the last action, even if that hasn't added the expected component.
            var plan = planner.best;
            int start = plan.Count > 0 && previous.groupId == groupId && previous.nextActionIdx == plan[0] ? 1 : 0;
            if (start >= plan.Count || cost >= min)
                continue;
            min = cost;
            next = plan[start];
        }
        return next;
    }
}

/// <summary>Runs the planned actions of agents.</summary>
public sealed class GOAPAutoResolveSystem : SystemBase, ISystemFilter
{
    GOAPModule module = null!;

    public override void OnConstruct() => module = world.GetModule<GOAPModule>()!;

    public Filter CreateFilter() => Filter.Create("Filter-GOAPAutoResolveSystem").With<GOAPEntityPlan>().Push();

    public void AdvanceTick(in Entity agent, in float deltaTime)
    {
        var plan = agent.Read<GOAPEntityPlan>();
        if (module.GetAction(plan.groupId, plan.nextActionIdx) is not { } action)
            return;
        action.Perform(agent);
        if (!agent.IsAlive() || !action.IsDone(agent))
            return;
        action.OnComplete(agent);
        agent.Remove<GOAPEntityPlan>();
    }
}
