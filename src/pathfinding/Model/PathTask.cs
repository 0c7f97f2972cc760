namespace Loam.ECS.Pathfinding;

/// <summary>A search that waits for the end of the tick.</summary>
public struct PathTask
{
    /// <summary>Gets the result.</summary>
    public Entity entity;
    public float3 from;
    public float3 to;
    public bool alignToGraphNodes;
    public Constraint constraint;
    public bool kilnEnabled;
    public bool cacheEnabled;
    public bool isValid;
}
