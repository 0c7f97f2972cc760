namespace Loam.ECS.Pathfinding;

public enum PathCompleteState
{
    NotCalculated,
    Complete,
    /// <summary>The end cannot be reached; the path leads to the nearest place.</summary>
    CompletePartial,
    NotExist,
}
