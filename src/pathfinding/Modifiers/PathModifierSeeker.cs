namespace Loam.ECS.Pathfinding;

/// <summary>A path modifier as a behaviour of a scene object.</summary>
public abstract class PathModifierSeeker : Scenescript
{
    public abstract bool IsWalkable(int index, Constraint constraint);
    public abstract Path Run(Path path, Constraint constraint);
}

public sealed class PathCornerModifierSeeker : PathModifierSeeker
{
    public PathCornersModifier modifier;

    public override bool IsWalkable(int index, Constraint constraint) => true;

    public override Path Run(Path path, Constraint constraint) => modifier.Run(path, constraint);
}

/// <summary>Requests paths for a scene object, outside of the simulation.</summary>
public sealed class Seeker : Scenescript
{
    public readonly struct Modifier(PathModifierSeeker? modifier) : IPathModifier
    {
        public Path Run(Path path, Constraint constraint) => modifier?.Run(path, constraint) ?? path;
    }

    public Pathfinding? pathfinding { get; set; }
    public Graph? graph { get; set; }
    public PathModifierSeeker? modifier { get; set; }

    /// <summary>The caller recycles the path.</summary>
    public Path CalculatePath(float3 from, float3 to, Constraint constraint) =>
        pathfinding?.CalculatePath(from, to, constraint, new Modifier(modifier)) ?? default;
}
