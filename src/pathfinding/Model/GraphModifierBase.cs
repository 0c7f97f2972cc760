namespace Loam.ECS.Pathfinding;

/// <summary>Changes a graph while it is built.</summary>
public abstract class GraphModifierBase : Scenescript
{
    /// <summary>Called when the nodes exist, but not their connections.</summary>
    public abstract void ApplyBeforeConnections(Graph graph);

    /// <summary>Called before the areas are numbered.</summary>
    public virtual void ApplyAfterConnections(Graph graph) { }
}
