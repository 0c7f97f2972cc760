using Hollin;

namespace Loam.ECS;

// Places relative to the parent, or to the world when there is none. Read and write world values through the extensions.

public struct Position : IStructComponent
{
    public float3 value;
}

/// <summary>Without it an entity is not turned.</summary>
public struct Rotation : IStructComponent
{
    public quaternion value;
}

/// <summary>Without it an entity has its own size.</summary>
public struct Scale : IStructComponent
{
    public float3 value;
}

public struct Position2D : IStructComponent
{
    public float2 value;
}

/// <summary>Degrees, from the x axis towards the y axis.</summary>
public struct Rotation2D : IStructComponent
{
    public float value;
}

public struct Scale2D : IStructComponent
{
    public float2 value;
}
