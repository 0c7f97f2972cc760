using System.Runtime.CompilerServices;

namespace Loam.ECS.Pathfinding;

/// <summary>The links of a grid node, in order of <see cref="GridGraph.Direction"/>, as a plain value.</summary>
[InlineArray(Length)]
public struct ConnectionsArray
{
    public const int Length = 18;

    Node.Connection first;

    /// <summary>An index outside the array gives an empty connection without cost.</summary>
    public readonly Node.Connection Get(int index) => (uint)index < Length ? this[index] : default;
}

/// <summary>A grid node as a plain value, for searches.</summary>
public struct GridNodeData
{
    public int graphIndex;
    public int index;

    /// <summary>Column, layer, row.</summary>
    public int3 position;
    public float3 worldPosition;
    public int penalty;
    public byte walkable;
    public int area;
    public int tag;
    public int erosion;
    public float height;
    public ConnectionsArray connections;

    /// <summary>Same result as <see cref="GridNode.IsSuitable"/>.</summary>
    public readonly bool IsSuitable(in KilnConstraint constraint)
    {
        if (constraint.checkWalkability != 0 && walkable != constraint.walkable)
            return false;
        if (constraint.checkArea != 0 && !Constraint.IsInMask(constraint.areaMask, area))
            return false;
        if (constraint.checkTags != 0 && !Constraint.IsInMask(constraint.tagsMask, tag))
            return false;
        if (!Constraint.IsInMask(constraint.graphMask, graphIndex, always: constraint.graphMask < 0))
            return false;
        return GridNode.HasRoomFor(constraint.agentSize, erosion);
    }
}
