using Hollin;

namespace Loam.ECS;

/// <summary>Changes the agent's components when it begins and when it ends.</summary>
public class GOAPActionPerform : GOAPAction
{
    public FilterDataTypes onBegin = new();

    /// <summary>The action is done as soon as the agent is like this.</summary>
    public FilterDataTypes performWhileNot = new();
    public FilterDataTypes onComplete = new();

    public override bool IsDone(in Entity agent) => performWhileNot.Has(agent);

    public override void PerformBegin(in Entity agent)
    {
        base.PerformBegin(agent);
        onBegin.Apply(agent);
    }

    public override void OnComplete(in Entity agent)
    {
        base.OnComplete(agent);
        onComplete.Apply(agent);
    }
}

/// <summary>A component that points at an entity.</summary>
public interface ISetTarget : IStructComponent
{
    void SetTarget(Entity target);
    Entity GetTarget();
}

/// <summary>Turns the agent to the nearest entity of a kind, for example the nearest tree.</summary>
public class GOAPNearestActionPerform : GOAPActionPerform
{
    /// <summary>What to look for.</summary>
    public FilterDataTypes nearestFilter = new();

    /// <summary>Changes the found entity, for example to reserve it.</summary>
    public FilterDataTypes applyOnNearest = new();

    /// <summary>Given to the agent with the found entity in it.</summary>
    public ISetTarget? applyOnAgent;

    /// <summary>The agent's component with an earlier target, which <see cref="applyOnNearestFromAgent"/> changes.</summary>
    public ComponentName readNearestFromAgent;
    public FilterDataTypes applyOnNearestFromAgent = new();

    Filter filter;

    protected override void OnAwake() => filter = nearestFilter.CreateFilter($"Filter-{name}");

    public override bool CanRunPrepare(in Entity agent) => filter.Count > 0;

    /// <summary>The first of several at the same distance; empty when there is none.</summary>
    protected Entity GetNearest(in Entity agent)
    {
        var nearest = Entity.Empty;
        float least = float.MaxValue;
        var position = agent.GetPosition();
        foreach (var entity in filter)
        {
            float distance = math.distancesq(entity.GetPosition(), position);
            if (distance >= least)
                continue;
            least = distance;
            nearest = entity;
        }
        return nearest;
    }

    protected virtual void OnNearestFound(in Entity agent, in Entity nearest) { }

    public override void PerformBegin(in Entity agent)
    {
        base.PerformBegin(agent);
        var state = Worlds.current.currentState!;
        if (
            readNearestFromAgent.type != null
            && ComponentTypesRegistry.Get(readNearestFromAgent.type).ReadObject(state, agent) is ISetTarget earlier
            && earlier.GetTarget().IsAlive()
        )
            applyOnNearestFromAgent.Apply(earlier.GetTarget());

        var nearest = GetNearest(agent);
        if (!nearest.IsAlive())
            return;
        applyOnNearest.Apply(nearest);
        if (applyOnAgent != null)
        {
            applyOnAgent.SetTarget(nearest);
            ComponentTypesRegistry.Get(applyOnAgent.GetType()).SetObject(state, agent, applyOnAgent);
        }
        OnNearestFound(agent, nearest);
    }
}
