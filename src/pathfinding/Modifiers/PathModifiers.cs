namespace Loam.ECS.Pathfinding;

public readonly struct PathModifierEmpty : IPathModifier
{
    public Path Run(Path path, Constraint constraint) => path;
}

/// <summary>Gives a flow field its own obstacles and costs. Doesn't change the path itself.</summary>
public struct PathCustomWalkableField : IPathModifier
{
    /// <summary>One for each node, or empty: 0 is walkable, anything else blocks, and is taken off the cost.</summary>
    public int[] walkableField;

    /// <summary>One for each node, or empty: see <see cref="GridNode.erosion"/>.</summary>
    public int[] erosionField;
    public int customCost;

    public readonly Path Run(Path path, Constraint constraint) => path;

    public readonly bool IsWalkable(int index, Constraint constraint) => walkableField is not { Length: > 0 } || walkableField[index] == 0;

    public readonly bool IsTraversable(int index, Constraint constraint) =>
        erosionField is not { Length: > 0 } || GridNode.HasRoomFor(constraint.agentSize, erosionField[index]);

    public readonly int GetCustomCost(int index, Constraint constraint) => walkableField is { Length: > 0 } ? customCost - walkableField[index] : customCost;
}
