using Hollin;

namespace Loam.ECS;

/// <summary>The conditions under which an agent can perform an action.</summary>
public struct ConditionsData()
{
    /// <summary>Components that the agent already has, or gets from previous actions.</summary>
    public ComponentName[] with = [];
    public ComponentName[] without = [];

    /// <summary>Components that the agent must have with exactly these values when it starts the action.</summary>
    public IComponentBase[] withValues = [];
}

/// <summary>
/// An action that agents can perform to reach a goal. The planner only uses its components and cost; overrides contain the behaviour. All agents share the
/// object, so it can't store anything about them.
/// </summary>
public class GOAPAction : ConfigAsset
{
    public float cost = 1f;
    public ConditionsData conditions = new();

    /// <summary>Components that the agent has after the action.</summary>
    public ComponentName[] effects = [];

    protected GOAPFeature feature { get; private set; } = null!;

    protected virtual void OnAwake() { }

    /// <summary>Called when the world ends.</summary>
    protected internal virtual void Dispose() { }

    /// <summary>False temporarily excludes the action from the agent's plans.</summary>
    public virtual bool CanRunPrepare(in Entity agent) => true;

    public virtual float GetCost(in Entity agent) => cost;

    /// <summary>Called after each <see cref="Perform"/>.</summary>
    public virtual bool IsDone(in Entity agent) => true;

    /// <summary>Called when the agent starts the action, but not if it repeats the last one.</summary>
    public virtual void PerformBegin(in Entity agent) => LogStep("PerformBegin", agent);

    /// <summary>Called in each tick until the action is done.</summary>
    public virtual void Perform(in Entity agent) => LogStep("Perform", agent);

    public virtual void OnComplete(in Entity agent) => LogStep("OnComplete", agent);

    internal void DoAwake(GOAPFeature feature)
    {
        this.feature = feature;
        OnAwake();
    }

    void LogStep(string what, in Entity agent)
    {
        if (feature.showDebug)
            Log.Info($"{what}: {agent} :: {this}");
    }
}
