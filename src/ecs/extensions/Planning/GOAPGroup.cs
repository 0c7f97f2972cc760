using Hollin;

namespace Loam.ECS;

/// <summary>A component that agents want to have.</summary>
public class GOAPGoal : ConfigAsset
{
    /// <summary>A plan's cost counts divided by this; a goal of 0 or less is not pursued.</summary>
    public float weight = 1f;
    public ComponentName component;

    public virtual float GetWeight(in Entity agent) => weight;
}

/// <summary>What one kind of agents can do and wants.</summary>
public sealed class GOAPGroup : ConfigAsset
{
    public GOAPAction[] actions = [];
    public GOAPGoal[] goals = [];
}

/// <summary>Number of a registered group, from 1.</summary>
public readonly record struct GOAPGroupId(uint v)
{
    public static implicit operator uint(GOAPGroupId id) => id.v;

    public static implicit operator GOAPGroupId(uint v) => new(v);
}

/// <summary>Makes the entity an agent.</summary>
public struct GOAPEntityGroup : IStructComponent
{
    public GOAPGroupId groupId;
}

/// <summary>What the agent is doing.</summary>
public struct GOAPEntityPlan : IStructComponent
{
    public GOAPGroupId groupId;
    public int nextActionIdx;
}

/// <summary>What the agent began last.</summary>
public struct GOAPEntityPrevPlan : IStructComponent
{
    public GOAPGroupId groupId;
    public int nextActionIdx;
}
