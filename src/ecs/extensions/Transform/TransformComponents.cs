using Hollin;

namespace Loam.ECS;

// Values relative to the parent, or to the world if there is none. Use the extension methods for world values.

public struct Position : IStructComponent
{
    public float3 value;
}

/// <summary>Without this component, the entity isn't rotated.</summary>
public struct Rotation : IStructComponent
{
    public quaternion value;
}

/// <summary>Without this component, the entity has its normal size.</summary>
public struct Scale : IStructComponent
{
    public float3 value;
}

public struct Position2D : IStructComponent
{
    public float2 value;
}

/// <summary>In degrees, from the x axis towards the y axis.</summary>
public struct Rotation2D : IStructComponent
{
    public float value;
}

public struct Scale2D : IStructComponent
{
    public float2 value;
}
