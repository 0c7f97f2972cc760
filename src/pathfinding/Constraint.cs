namespace Loam.ECS.Pathfinding;

/// <summary>Where a path may lead. Masks have a bit for each area, tag or graph.</summary>
public struct Constraint
{
    public static readonly Constraint Default = new() { checkWalkability = true, walkable = true, graphMask = -1 };
    public static readonly Constraint Empty = new() { graphMask = -1 };

    public int agentSize;
    public bool checkArea;
    /// <summary>On the navigation mesh the low 32 bits count.</summary>
    public long areaMask;
    public bool checkTags;
    public long tagsMask;
    public bool checkWalkability;
    public bool walkable;
    /// <summary>Any negative value admits every graph.</summary>
    public long graphMask;

    /// <summary>For caches. The flags do not take part.</summary>
    public readonly int GetKey() => agentSize ^ (int)areaMask ^ (int)tagsMask ^ (int)graphMask;

    public override readonly string ToString() =>
        $"AgentSize: {agentSize}, Area: {checkArea} ({areaMask}), Tags: {checkTags} ({tagsMask}), Walkable: {checkWalkability} ({walkable}), Graph: {graphMask}";
}
