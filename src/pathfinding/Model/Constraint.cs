namespace Loam.ECS.Pathfinding;

/// <summary>Which nodes and which ground a path may use.</summary>
public record struct Constraint
{
    /// <summary>Checks only the graph.</summary>
    public static readonly Constraint Empty = new() { graphMask = -1 };

    /// <summary>Walkable nodes of every graph.</summary>
    public static readonly Constraint Default = new()
    {
        checkWalkability = true,
        walkable = true,
        graphMask = -1,
    };

    /// <summary>Distance in cells that the agent keeps from obstacles. Only for grid graphs.</summary>
    public int agentSize;
    public bool checkArea;

    /// <summary>Bit i allows area i. A navigation mesh only uses the lower 32 bits.</summary>
    public long areaMask;
    public bool checkTags;

    /// <summary>Bit i allows tag i.</summary>
    public long tagsMask;
    public bool checkWalkability;
    public bool walkable;

    /// <summary>Bit i allows the graph with index i; a negative mask allows all.</summary>
    public long graphMask;

    /// <summary>The areas that a navigation mesh may use, one bit each.</summary>
    public readonly int navMeshAreas => checkArea ? (int)areaMask : -1;

    /// <summary>Equal for constraints that differ only in which checks are enabled.</summary>
    public readonly int GetKey() => agentSize ^ (int)areaMask ^ (int)tagsMask ^ (int)graphMask;

    public override readonly int GetHashCode() => GetKey();

    public readonly bool Admits(Graph graph) => IsInMask(graphMask, graph.index, always: graphMask < 0);

    public readonly KilnConstraint GetKilnConstraint() => new(this);

    /// <summary>Numbers above 31 start again at 0, and bit 31 also stands for all higher bits.</summary>
    internal static bool IsInMask(long mask, int number, bool always = false) => always || (mask & (1 << number)) != 0;

    public override readonly string ToString() =>
        $"AgentSize: {agentSize}, Area: {checkArea} ({areaMask}), Tags: {checkTags} ({tagsMask}), Walkable: {checkWalkability} ({walkable}), Graph: {graphMask}";
}

/// <summary>A <see cref="Constraint"/> for jobs, without types that differ between runtimes.</summary>
public readonly struct KilnConstraint(in Constraint source)
{
    public readonly int agentSize = source.agentSize;
    public readonly byte checkArea = source.checkArea ? (byte)1 : (byte)0;
    public readonly long areaMask = source.areaMask;
    public readonly byte checkTags = source.checkTags ? (byte)1 : (byte)0;
    public readonly long tagsMask = source.tagsMask;
    public readonly byte checkWalkability = source.checkWalkability ? (byte)1 : (byte)0;
    public readonly byte walkable = source.walkable ? (byte)1 : (byte)0;
    public readonly long graphMask = source.graphMask;
}
