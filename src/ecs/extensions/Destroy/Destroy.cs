namespace Loam.ECS;

/// <summary>The entity goes as soon as <see cref="DestroySystem"/> sees it.</summary>
public struct Destroy : IStructComponent;

/// <summary>The entity goes when the time is up.</summary>
public struct DestroyByTime : IStructComponent
{
    /// <summary>Seconds left.</summary>
    public float time;
}
