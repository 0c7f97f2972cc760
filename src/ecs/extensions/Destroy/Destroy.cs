namespace Loam.ECS;

public struct Destroy : IStructComponent;

/// <summary>The entity is removed when the time is over.</summary>
public struct DestroyByTime : IStructComponent
{
    /// <summary>Remaining seconds.</summary>
    public float time;
}
