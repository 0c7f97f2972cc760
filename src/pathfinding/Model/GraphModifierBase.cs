namespace Loam.ECS.Pathfinding;

/// <summary>Changes a graph while it is built.</summary>
public abstract class GraphModifierBase : Scenescript
{
    /// <summary>The nodes exist, their links don't.</summary>
    public abstract void ApplyBeforeConnections(Graph graph);

    /// <summary>Before the areas are numbered.</summary>
    public virtual void ApplyAfterConnections(Graph graph) { }
}
