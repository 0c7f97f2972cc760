using Hollin;

namespace Loam.ECS;

/// <summary>What an agent needs before it can act.</summary>
public struct ConditionsData()
{
    /// <summary>Components that the agent has, or gets from the actions before.</summary>
    public ComponentName[] with = [];
    public ComponentName[] without = [];

    /// <summary>Components that the agent must have with exactly these values when it begins here.</summary>
    public IComponentBase[] withValues = [];
}

/// <summary>
/// Something that agents can do towards a goal. Planning sees only its components and its cost; what it does is in the
/// overrides. Shared by all agents: it keeps nothing of them.
/// </summary>
public class GOAPAction : ConfigAsset
{
    public float cost = 1f;
    public ConditionsData conditions = new();

    /// <summary>Components that the agent has when this is done.</summary>
    public ComponentName[] effects = [];

    protected GOAPFeature feature { get; private set; } = null!;

    protected virtual void OnAwake() { }

    /// <summary>The world ends.</summary>
    protected internal virtual void Dispose() { }

    /// <summary>False keeps the action out of the agent's plans for now.</summary>
    public virtual bool CanRunPrepare(in Entity agent) => true;

    public virtual float GetCost(in Entity agent) => cost;

    /// <summary>Asked after each <see cref="Perform"/>.</summary>
    public virtual bool IsDone(in Entity agent) => true;

    /// <summary>The agent begins. Not called when it begins again what it did last.</summary>
    public virtual void PerformBegin(in Entity agent) => Note("PerformBegin", agent);

    /// <summary>Called in each tick until the action is done.</summary>
    public virtual void Perform(in Entity agent) => Note("Perform", agent);

    public virtual void OnComplete(in Entity agent) => Note("OnComplete", agent);

    internal void DoAwake(GOAPFeature feature)
    {
        this.feature = feature;
        OnAwake();
    }

    void Note(string what, in Entity agent)
    {
        if (feature.showDebug)
            Log.Info($"{what}: {agent} :: {this}");
    }
}
